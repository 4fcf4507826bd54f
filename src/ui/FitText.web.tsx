import { useLayoutEffect, useRef } from 'react';
import { Text } from 'react-native';
import type { FitTextProps } from './FitText';

/** Browsers only cut a long line, so it is measured and set smaller here. */
export function FitText({ minimumFontScale = 0.6, adjustsFontSizeToFit: _, ...props }: FitTextProps) {
  const text = useRef<Text>(null);
  // A line that is cut keeps its size when its words change.
  const words = typeof props.children === 'object' ? null : props.children;
  // biome-ignore lint/correctness/useExhaustiveDependencies: other words need another size
  useLayoutEffect(() => {
    const element = text.current as unknown as HTMLElement;
    const fit = () => {
      element.style.removeProperty('zoom');
      // Both widths are whole numbers, but a line is already cut when a part of a pixel is missing.
      const line = document.createRange();
      line.selectNodeContents(element);
      // What still grows out of nothing has neither of these widths yet.
      const exact = element.getBoundingClientRect().width / line.getBoundingClientRect().width || 1;
      const part = Math.min(element.clientWidth / element.scrollWidth, exact);
      if (part < 0.9999) element.style.setProperty('zoom', String(Math.max(minimumFontScale, part - 0.02)));
    };
    const watch = new ResizeObserver(fit);
    watch.observe(element);
    // A line that was made smaller stays so in a place that has grown: its own width is that of its letters.
    watch.observe(element.parentElement!);
    return () => watch.disconnect();
  }, [minimumFontScale, words]);
  return <Text numberOfLines={1} {...props} ref={text} />;
}
