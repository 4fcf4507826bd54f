import { useLayoutEffect } from 'react';
import { AppSplash } from '../platform/appSplash';
import type { BootSplashProps } from './BootSplash';

const EXIT_MS = 340;

/** The splash screen is part of the HTML page and animated without JavaScript. This component shows and hides it. */
export function BootSplash({ ready, onHidden }: BootSplashProps) {
  useLayoutEffect(() => {
    AppSplash.hold();
    return AppSplash.hide;
  }, []);
  useLayoutEffect(() => {
    document.getElementById('opening')?.classList.toggle('leaving', ready);
    if (!ready) return;
    const timer = setTimeout(onHidden, EXIT_MS);
    return () => clearTimeout(timer);
  }, [ready, onHidden]);
  return null;
}
