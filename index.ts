import { registerRootComponent } from 'expo';
import { createElement } from 'react';
import { App } from './src/app/App';
import { AppRecovery } from './src/app/AppRecovery';
import { beginBoot } from './src/core/start/boot';
import { installContentLocale } from './src/core/start/contentLocale';
import { installCrashReporter } from './src/core/start/crashReporter';
import { installKeepAwake } from './src/core/start/keepAwake';
import { installResume } from './src/core/start/resume';
import { AppSplash } from './src/platform/appSplash';
import { measureTogether } from './src/platform/measuring';
import { ignoreBackgroundPush } from './src/platform/push';
import { keepLettersWhole } from './src/platform/wholeLetters';

AppSplash.hold();
ignoreBackgroundPush();
keepLettersWhole();
measureTogether();

let started = false;

/** Runs before the first screen is drawn, so that the service answers meanwhile. */
function start() {
  if (started) return;
  started = true;
  installCrashReporter();
  installKeepAwake();
  installResume();
  installContentLocale();
  beginBoot();
}

/** A push message runs this file too while the app is closed. Then there is no screen, and nothing may begin. */
function Root() {
  start();
  return createElement(AppRecovery, null, createElement(App));
}

registerRootComponent(Root);
