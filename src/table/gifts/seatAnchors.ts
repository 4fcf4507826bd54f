import { useCallback, useRef } from 'react';
import type { View } from 'react-native';

/** Where each player's picture stands, for gifts that fly to it. */
const anchors = new Map<string, View>();

export const seatAnchor = (playerId: string | null | undefined): View | undefined =>
  playerId ? anchors.get(playerId) : undefined;

/** For the `ref` of the view around a seat's picture, which must not be collapsable. */
export function useSeatAnchor(playerId: string | null | undefined) {
  const own = useRef<View | null>(null);
  return useCallback(
    (view: View | null) => {
      if (!playerId) return;
      if (view) {
        own.current = view;
        anchors.set(playerId, view);
      } else if (anchors.get(playerId) === own.current) {
        // A newer seat of the same player keeps its place.
        anchors.delete(playerId);
      }
    },
    [playerId],
  );
}
