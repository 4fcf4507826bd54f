/*
 * Shows where checkers can move, in two ways. One component lights up the target points themselves
 * and the player's tray. The other works at the level of checkers: it rings those that can move or
 * the selected one, outlines the landing places, and labels each target with the dice sum. Both
 * get the targets ready-made and only translate them into positions. In the second, a pulsing
 * layer lies under a steady one, so that rings on movable checkers and the sums stay readable.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import Svg, { Circle, G, Path, Rect } from 'react-native-svg';
import { backAndForthAnimation } from '../../ui/bakedAnimation';
import { type BoardGeom, type Point, pointInfo, pt, trayBox, trianglePath } from './geometry';
import { BoardNumber, TV } from './pieces';
import { getCheckerLandingXY, rectProps, topCheckerXY } from './places';
import type { MoveTarget, TavlaBoard } from './planning';
import { toPersp } from './rules/board';
import type { CheckerSource, CheckerTarget } from './rules/match';

/** Makes the highlights pulse while the player chooses a target. */
export const GLOW_PULSE = backAndForthAnimation({ opacity: 1 }, { opacity: 0.45 }, 800);

/**
 * `glow` is the style of the pulsing layer. With false, the highlights are shown without a pulse.
 */
interface MoveTargetHighlightsProps {
  g: BoardGeom;
  mySeat: number;
  targets: readonly MoveTarget[];
  glow: typeof GLOW_PULSE | false;
}

export const MoveTargetHighlights = memo(function MoveTargetHighlights({
  g,
  mySeat,
  targets,
  glow,
}: MoveTargetHighlightsProps) {
  // Without targets there is no Svg and no running animation.
  if (targets.length === 0) return null;
  return (
    <Animated.View style={[styles.layer, glow]}>
      <Svg width={g.w} height={g.h}>
        {targets.map(({ to }) =>
          to === 'off' ? (
            <Rect
              key="off"
              {...rectProps(trayBox(g, true))}
              rx={6}
              fill="rgba(252, 211, 77, 0.3)"
              stroke={TV.gold}
              strokeWidth={2}
            />
          ) : (
            <Path
              key={to}
              d={trianglePath(g, toPersp(mySeat, to))}
              fill="rgba(255, 226, 110, 0.62)"
              stroke="#FFF8DC"
              strokeWidth={2}
            />
          ),
        )}
      </Svg>
    </Animated.View>
  );
});

/**
 * `selected` decides what is marked: with null, the checkers in `sources`, otherwise the selected
 * one alone.
 */
interface MoveHighlightsProps extends MoveTargetHighlightsProps {
  board: TavlaBoard;
  sources: readonly CheckerSource[];
  selected: CheckerSource | null;
}

/**
 * Marks the checkers that can move. While one is selected, marks only that checker and its targets, and while one is
 * dragged, only its targets.
 */
export const MoveHighlights = memo(function MoveHighlights({
  g,
  mySeat,
  board,
  sources,
  selected,
  targets,
  glow,
}: MoveHighlightsProps) {
  // The position can be missing, in which case the ring is left out and the targets are still
  // shown.
  const from = selected === null ? null : topCheckerXY(g, mySeat, board, selected);
  // Empty while a checker is selected, so the rings of the others disappear.
  const movable = selected === null ? sources.map((source) => topCheckerXY(g, mySeat, board, source)) : [];
  if (!from && movable.length === 0 && targets.length === 0) return null;
  return (
    <>
      <Animated.View style={[styles.layer, glow]}>
        <Svg width={g.w} height={g.h}>
          {from ? (
            <Circle
              cx={from.x}
              cy={from.y}
              r={(g.r * 21) / 17}
              fill="rgba(252, 211, 77, 0.16)"
              stroke={TV.gold}
              strokeWidth={2.5}
            />
          ) : null}
          {targets.map(({ to }) => {
            // The player's seat is passed twice, as the viewer and as the owner of the moving
            // checker, because the targets are for the player's own moves. With a `g.r` of 17, the
            // dashed circle has radius 15 and the ring of the selected checker 21.
            const { x, y } = getCheckerLandingXY(g, mySeat, board, mySeat, to);
            return (
              <Circle
                key={to}
                cx={x}
                cy={y}
                r={(g.r * 15) / 17}
                fill="rgba(252, 211, 77, 0.28)"
                stroke="#FEF3C7"
                strokeWidth={2}
                strokeDasharray={[4, 3]}
              />
            );
          })}
        </Svg>
      </Animated.View>
      <View style={styles.layer}>
        <Svg width={g.w} height={g.h}>
          {movable.map((at, i) => (at ? <MovableRing key={i} at={at} r={g.r + 1.5} /> : null))}
          {targets.map(({ to, sum }) => (
            <Badge key={to} g={g} at={badgeAt(g, mySeat, board, to)} sum={sum} />
          ))}
        </Svg>
      </View>
    </>
  );
});

/** Marks a checker that can move. The gold ring has a dark edge, for contrast with ivory and light wood. */
const MovableRing = ({ at, r }: { at: Point; r: number }) => (
  <G fill="none">
    <Circle cx={at.x} cy={at.y} r={r} stroke="rgba(120, 53, 15, 0.6)" strokeWidth={3.4} />
    <Circle cx={at.x} cy={at.y} r={r} stroke="rgba(252, 211, 77, 0.85)" strokeWidth={1.6} />
  </G>
);

/**
 * Centre of the badge for a target. It lies beside the landing place, so that the number doesn't
 * cover the dashed circle's middle.
 */
function badgeAt(g: BoardGeom, mySeat: number, board: TavlaBoard, to: CheckerTarget): Point {
  const s = Math.min(g.ua, g.ub);
  if (to === 'off') {
    // Bearing off has no point, so the badge goes next to the player's tray: above it in
    // landscape, to its left otherwise. With s = 2, the centre is 20 from the tray and the badge's
    // radius is 17, which leaves 3.
    const tray = trayBox(g, true);
    return g.o === 'h'
      ? { x: tray.x + tray.w / 2, y: tray.y - 10 * s }
      : { x: tray.x - 10 * s, y: tray.y + tray.h / 2 };
  }
  const { x, y } = getCheckerLandingXY(g, mySeat, board, mySeat, to);
  // Badges move towards the middle of the board: 27 forward across it from the far half, 27 back
  // from the near half. The sign depends on the player's view, so the absolute target is converted
  // first.
  const inward = pointInfo(toPersp(mySeat, to)).far ? 27 : -27;
  // The result is added as a difference, which is right only as long as `pt` maps 0, 0 to the
  // origin.
  const offset = pt(g, 0, inward);
  return { x: x + offset.x, y: y + offset.y };
}

/** Shows the sum of the dice that a move uses. */
function Badge({ g, at, sum }: { g: BoardGeom; at: Point; sum: number }) {
  // The badge doesn't shrink below a factor of 1, so the number stays legible on a small board.
  const size = Math.max(1, Math.min(g.ua, g.ub));
  return (
    <G>
      <Circle cx={at.x} cy={at.y} r={8.5 * size} fill={TV.navy} stroke={TV.gold} strokeWidth={1.5} />
      <BoardNumber {...at} value={sum} size={10 * size} color={TV.gold} />
    </G>
  );
}

const styles = StyleSheet.create({ layer: { ...StyleSheet.absoluteFill, pointerEvents: 'none' } });
