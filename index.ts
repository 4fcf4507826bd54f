import { registerRootComponent } from 'expo';
import { createElement } from 'react';
import { App } from './src/App';
import { beginBoot } from './src/core/boot';
import { installContentLocale } from './src/core/contentLocale';
import { installCrashReporter } from './src/core/crashReporter';
import { installKeepAwake } from './src/core/keepAwake';
import { installResume } from './src/core/resume';
import { AppSplash } from './src/platform/appSplash';
import { ignoreBackgroundPush } from './src/platform/push';
import { AppRecovery } from './src/ui/AppRecovery';

AppSplash.hold();
installCrashReporter();
installKeepAwake();
installResume();
installContentLocale();
ignoreBackgroundPush();
beginBoot();

registerRootComponent(() => createElement(AppRecovery, null, createElement(App)));
