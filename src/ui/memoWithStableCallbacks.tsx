import { type ComponentType, memo, useLayoutEffect, useRef, useState } from 'react';

type Callback = (...args: unknown[]) => unknown;

/**
 * Returns a component that doesn't re-render just because its parent passes new functions for props such as `onPress`.
 * A table re-renders with every move, and anything that delays the next frame can be felt while dragging.
 */
export function memoWithStableCallbacks<Props extends object>(
  Component: ComponentType<Props>,
  isDrawnAlike?: (before: Props, now: Props) => boolean,
): ComponentType<Props> {
  const Memoized = memo(Component, isDrawnAlike) as unknown as ComponentType<Props>;
  return function Steady(props: Props) {
    const latest = useRef(props);
    useLayoutEffect(() => {
      latest.current = props;
    });
    const [callbacks] = useState<Record<string, Callback>>({});
    const stableProps = { ...props } as Record<string, unknown>;
    for (const name of Object.keys(stableProps)) {
      if (!/^on[A-Z]/.test(name) || typeof stableProps[name] !== 'function') continue;
      callbacks[name] ??= (...args) => (latest.current as Record<string, Callback | undefined>)[name]?.(...args);
      stableProps[name] = callbacks[name];
    }
    return <Memoized {...(stableProps as Props)} />;
  };
}
