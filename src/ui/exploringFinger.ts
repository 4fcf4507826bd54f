import { StyleSheet } from 'react-native';
import type { ReactTestInstance } from 'react-test-renderer';

/**
 * For tests: returns the labels on a screen, except those inside a view with `pointerEvents: 'none'`. A phone's screen
 * reader can't find those by touch.
 */
export function findTouchReachableLabels(screen: ReactTestInstance): string[] {
  const letsTouchesThrough = ({ props }: ReactTestInstance) =>
    (props.pointerEvents ?? StyleSheet.flatten(props.style)?.pointerEvents) === 'none';
  const isReachable = (view: ReactTestInstance | null): boolean =>
    !view || (!letsTouchesThrough(view) && isReachable(view.parent));
  return screen
    .findAll((view) => typeof view.type === 'string' && view.props.accessibilityLabel && isReachable(view))
    .map(({ props }) => props.accessibilityLabel);
}
