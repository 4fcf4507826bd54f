import { StyleSheet } from 'react-native';
import type { ReactTestInstance } from 'react-test-renderer';

/**
 * For tests: returns the labels that a phone's screen reader finds by touch. It finds none inside a view with
 * `pointerEvents: 'none'`.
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
