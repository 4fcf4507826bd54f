import { memo, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { toggleButtonProps } from '../../ui/aria';
import { IGNORE_LONG_PRESS_PROPS, MultiTouchButton } from '../../ui/MultiTouchButton';
import { type BoardGeom, type Box, barHit, box, DA, DB, diceXY, offHit, pointHit, tavlaPointTapArea } from './geometry';
import { POINT_NUMBERS } from './places';
import { type CheckerPlace, locOf, type MoveTarget, type TavlaBoard } from './planning';
import { toAbs } from './rules/board';
import type { CheckerSource } from './rules/match';
import { checkersAt } from './rules/view';

const NO_DICE: readonly number[] = [];

interface TapAreaLayerProps {
  g: BoardGeom;
  mySeat: number;
  board: TavlaBoard;
  sources: readonly CheckerSource[];
  selected: CheckerSource | null;
  targets: readonly MoveTarget[];
  idleDice?: readonly number[] | null;
  press: { point(abs: number): void; bar(): void; off(): void; dice(): void };
}

/** The touch areas of the board, for fingers and screen readers. */
export const TapAreaLayer = memo(function TapAreaLayer(props: TapAreaLayerProps) {
  const { g, mySeat, board, sources, selected, targets, idleDice, press } = props;
  const isTarget = (place: CheckerPlace) => targets.some(({ to }) => to === place);
  const isSource = (place: CheckerPlace) => sources.some((source) => source === place);
  /** `code` is a point in the viewer's numbering, 25 for the bar or 0 for the tray. */
  const isUseful = (code: number) => {
    const place = code >= 1 && code <= 24 ? toAbs(mySeat, code) : locOf(code);
    return isTarget(place) || isSource(place) || selected === place;
  };
  const pointsFrom = (first: number) =>
    POINT_NUMBERS.slice(first - 1, first + 11).map((point) => {
      const abs = toAbs(mySeat, point);
      const checkers = checkersAt(board, abs);
      const content = checkers ? `${checkers.count} ${checkers.seat === mySeat ? 'taşın' : 'rakip taşı'}` : 'boş';
      const usage = isTarget(abs) ? ', buraya oyna' : isSource(abs) ? ', oynatılabilir' : '';
      return (
        <TapArea
          key={point}
          {...(usage ? tavlaPointTapArea(g, point, isUseful) : pointHit(g, point))}
          above={usage !== ''}
          isOfUse={usage !== ''}
          testID={`tavla-point-${abs}`}
          label={`Hane ${point}, ${content}${usage}`}
          selected={selected === abs}
          place={abs}
          onPress={press.point}
        />
      );
    });
  const dieSize = 1.6 * g.die;
  return (
    <View collapsable={false} style={[StyleSheet.absoluteFill, styles.letsThrough]}>
      <Half g={g}>
        {pointsFrom(1)}
        <TapArea
          {...barHit(g)}
          isOfUse={isSource('bar')}
          testID="tavla-bar"
          label={`Kırık taşların: ${board.bar[mySeat]}`}
          onPress={press.bar}
        />
        <TapArea
          {...offHit(g)}
          isOfUse={isTarget('off')}
          testID="tavla-off"
          label={`Toplama yeri: ${board.off[mySeat]} taş${isTarget('off') ? ', buraya topla' : ''}`}
          onPress={press.off}
        />
      </Half>
      <Half g={g} far>
        {pointsFrom(13)}
      </Half>
      {diceXY(g, (idleDice ?? NO_DICE).length).map(({ x, y }, i) => (
        <TapArea
          key={`die${i}`}
          x={x - dieSize / 2}
          y={y - dieSize / 2}
          w={dieSize}
          h={dieSize}
          above
          isOfUse
          testID={`tavla-die-${i}`}
          label="Zar at"
          onPress={press.dice}
        />
      ))}
    </View>
  );
});

/**
 * Groups the tap areas in one half of the board. Android's screen reader orders views by position. Without the groups,
 * it would jump to the other half after each point in portrait. Children are positioned relative to the whole board.
 */
function Half({ g, far = false, children }: { g: BoardGeom; far?: boolean; children: ReactNode }) {
  const { x, y, w, h } = box(g, 0, far ? 0 : DB / 2, DA, DB / 2);
  return (
    <View collapsable={false} style={[styles.area, styles.letsThrough, { left: x, top: y, width: w, height: h }]}>
      <View style={[styles.area, styles.letsThrough, { left: -x, top: -y, width: g.w, height: g.h }]}>{children}</View>
    </View>
  );
}

interface TapAreaProps extends Box {
  /** Whether the area is stacked on top of its neighbours, because it may extend over them. */
  above?: boolean;
  /** Whether there is something to do here. If not, the area can't be pressed with a keyboard or a switch device. */
  isOfUse: boolean;
  testID: string;
  label: string;
  selected?: boolean;
  place?: number;
  onPress: (place: number) => void;
}

const TapArea = memo(function TapArea(props: TapAreaProps) {
  const { x, y, w, h, above, isOfUse, testID, label, selected, place = 0, onPress } = props;
  return (
    <MultiTouchButton
      {...IGNORE_LONG_PRESS_PROPS}
      testID={testID}
      accessibilityRole="button"
      accessibilityLabel={label}
      {...toggleButtonProps(selected || undefined)}
      tabIndex={isOfUse ? 0 : -1}
      onPress={() => onPress(place)}
      style={[styles.area, above && styles.above, { left: x, top: y, width: w, height: h }]}
    />
  );
});

const styles = StyleSheet.create({
  letsThrough: { pointerEvents: 'box-none' },
  area: { position: 'absolute' },
  above: { zIndex: 1 },
});
