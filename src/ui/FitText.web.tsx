import { useLayoutEffect, useRef } from 'react';
import { Text } from 'react-native';
import type { FitTextProps } from './FitText';

/** Browsers only truncate a long line, so this measures the text and shrinks it. */
export function FitText({ minimumFontScale = 0.6, adjustsFontSizeToFit: _, ...props }: FitTextProps) {
  const text = useRef<Text>(null);
  // The size of a truncated line doesn't change with its text, so the observer alone would miss new text.
  const content = typeof props.children === 'object' ? null : props.children;
  // biome-ignore lint/correctness/useExhaustiveDependencies: new text needs a new size
  useLayoutEffect(() => {
    const element = text.current as unknown as HTMLElement;
    const fit = () => {
      element.style.removeProperty('zoom');
      // Measure the exact widths too. `clientWidth` and `scrollWidth` are whole numbers, but a browser truncates a line
      // even if only a fraction of a pixel is missing.
      const range = document.createRange();
      range.selectNodeContents(element);
      // In a view that is scaling up from nothing, both exact widths are still 0.
      const exactFraction = element.getBoundingClientRect().width / range.getBoundingClientRect().width || 1;
      const fraction = Math.min(element.clientWidth / element.scrollWidth, exactFraction);
      if (fraction < 0.9999) element.style.setProperty('zoom', String(Math.max(minimumFontScale, fraction - 0.02)));
    };
    const observer = new ResizeObserver(fit);
    observer.observe(element);
    // Once the line has shrunk, it may be only as wide as its text. It then stays that wide when its parent grows.
    observer.observe(element.parentElement!);
    return () => observer.disconnect();
  }, [minimumFontScale, content]);
  return <Text numberOfLines={1} {...props} ref={text} />;
}
