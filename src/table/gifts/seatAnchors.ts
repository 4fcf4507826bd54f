import { useCallback, useRef } from 'react';
import type { View } from 'react-native';

/**
 * The views around the players' avatars, by the players' ids. Gifts fly from and to these views, except in 101 and
 * Okey.
 */
const anchors = new Map<string, View>();

export const seatAnchorView = (playerId: string | null | undefined): View | undefined =>
  playerId ? anchors.get(playerId) : undefined;

/** Returns the `ref` for the view around a seat's avatar. */
export function useSeatAnchor(playerId: string | null | undefined) {
  const own = useRef<View | null>(null);
  return useCallback(
    (view: View | null) => {
      if (!playerId) return;
      if (view) {
        own.current = view;
        anchors.set(playerId, view);
      } else if (anchors.get(playerId) === own.current) {
        // Remove only this seat's own view, not one that another seat has registered for this player since.
        anchors.delete(playerId);
      }
    },
    [playerId],
  );
}
