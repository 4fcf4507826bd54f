import { StyleSheet } from 'react-native';
import type { ReactTestInstance } from 'react-test-renderer';

/**
 * For tests: returns the labels that a phone's screen reader finds by touch. It finds none inside `pointerEvents:
 * 'none'`.
 */
export function namesUnderFinger(screen: ReactTestInstance): string[] {
  const isLetThrough = ({ props }: ReactTestInstance) =>
    (props.pointerEvents ?? StyleSheet.flatten(props.style)?.pointerEvents) === 'none';
  const isFound = (view: ReactTestInstance | null): boolean => !view || (!isLetThrough(view) && isFound(view.parent));
  return screen
    .findAll((view) => typeof view.type === 'string' && view.props.accessibilityLabel && isFound(view))
    .map(({ props }) => props.accessibilityLabel);
}
