import { registerRootComponent } from 'expo';
import { createElement } from 'react';
import { App } from './src/App';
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
ignoreBackgroundPush();

registerRootComponent(() => createElement(AppRecovery, null, createElement(App)));
