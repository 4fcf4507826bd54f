import { useState } from 'react';
import { useAnimatedReaction } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { MultiTouchButton } from '../../ui/MultiTouchButton';
import type { DragPosition } from '../tilekit/RackGhost';
import { abs, DiscardSlot } from '../tilekit/TableControls';
import type { TileTableState } from '../tilekit/useTileTable';
import type { OkeyLayout } from './layout';
import type { OkeySeatView } from './rules/view';
import type { OkeyTurnFacts } from './tableFacts';
import type { OkeyMoves } from './tableMoves';

interface FinishZoneProps {
  view: OkeySeatView;
  facts: OkeyTurnFacts;
  table: TileTableState;
  layout: OkeyLayout;
  moves: OkeyMoves;
}

/** The place for the fifteenth tile, which ends the hand. */
export function FinishZone({ view, facts, table, layout, moves }: FinishZoneProps) {
  const isHovered = useHover(table.rackDrag, layout);
  const { pileW, pileH } = layout.sizes;
  const { finishTile } = view;
  return (
    <MultiTouchButton
      ref={table.stage.places.middle}
      accessibilityRole="button"
      accessibilityLabel="Eli bitir: 15. taşı buraya bırak"
      style={[abs(layout.finish), { alignItems: 'center' }]}
      onLayout={moves.measureBoxes}
      onPress={moves.tapFinish}
    >
      <DiscardSlot
        tile={finishTile}
        tileW={pileW}
        tileH={pileH}
        hot={facts.canThrow && finishTile === null}
        grow={isHovered && facts.canThrow}
        caption={view.phase === 'finished' && finishTile ? 'BİTTİ' : 'BİTİR'}
      />
    </MultiTouchButton>
  );
}

/**
 * How far outside the zone a dragged tile still makes it swell. The margin is smaller below the zone, because the rack
 * begins there in landscape.
 */
const HOVER_MARGIN = 28;
const HOVER_MARGIN_BELOW = 20;

/**
 * Whether a tile from the rack hovers over the zone or close to it. Tracked on the UI thread, which notifies the JS
 * thread only of changes.
 */
function useHover({ x, y, held }: DragPosition, { rack, finish }: OkeyLayout): boolean {
  const [isHovered, setIsHovered] = useState(false);
  useAnimatedReaction(
    () => {
      const atX = rack.x + x.value - finish.x;
      const atY = rack.y + y.value - finish.y;
      const isInside =
        atX >= -HOVER_MARGIN &&
        atX <= finish.w + HOVER_MARGIN &&
        atY >= -HOVER_MARGIN &&
        atY <= finish.h + HOVER_MARGIN_BELOW;
      return held.value !== null && isInside;
    },
    (isInside, before) => {
      if (isInside !== (before ?? false)) scheduleOnRN(setIsHovered, isInside);
    },
    [rack, finish],
  );
  return isHovered;
}
