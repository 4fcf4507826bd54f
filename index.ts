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
import { installBatchViewMeasuring } from './src/platform/measuring';
import { preventGlyphClipping } from './src/platform/preventGlyphClipping';
import { ignoreBackgroundPush } from './src/platform/push';

AppSplash.hold();
ignoreBackgroundPush();
preventGlyphClipping();
installBatchViewMeasuring();

let started = false;

/**
 * Starts the app once. This happens before the first screen renders, so the first request to the service is already in
 * flight by then.
 */
function start() {
  if (started) return;
  started = true;
  installCrashReporter();
  installKeepAwake();
  installResume();
  installContentLocale();
  beginBoot();
}

/**
 * The app's root. Start the app only in here: a push message also runs this file while the app is closed, but renders
 * nothing.
 */
function Root() {
  start();
  return createElement(AppRecovery, null, createElement(App));
}

registerRootComponent(Root);
