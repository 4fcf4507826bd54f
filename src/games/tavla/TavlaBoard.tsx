/*
 * Stacks the board from layers and connects them to touch input. Taps go from the tap areas
 * through a stable set of callbacks to the props, while drags go through the drag hook, which asks
 * for the targets of the lifted checker and reports a drop or a miss. No rules are applied here:
 * the caller supplies the boards, the movable checkers and the targets. The hit ring is exported
 * for the caller to place and runs its own animation.
 */
import { memo, useEffect, useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import Animated, {
  cancelAnimation,
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { useLatest } from '../../ui/useLatest';
import { CheckerLayer, CheckerPicture, FlyingChecker } from './Checkers';
import { useCheckerDrag } from './checkerDrag';
import { EmptyBoard } from './EmptyBoard';
import { type BoardGeom, checkerXY, diceXY } from './geometry';
import { GLOW_PULSE, MoveHighlights, MoveTargetHighlights } from './MoveHighlights';
import { CentredAt, DieSlot, IdleDie, LAYER, RollingDie, TV } from './pieces';
import { getCheckerLandingXY, topCheckerXY } from './places';
import type { TavlaBoard as Board, Flight, MoveTarget } from './planning';
import { toPersp } from './rules/board';
import type { CheckerSource, CheckerTarget } from './rules/match';
import { TapAreaLayer } from './TapAreaLayer';

export interface ShownDice {
  values: number[];
  /**
   * Parallel to `values`: the entry at an index belongs to the die at that index.
   */
  used: boolean[];
  /** Whether these are the opponent's dice. */
  navy: boolean;
  /** Changes with each throw. */
  key: string;
  roll: boolean;
}

interface TavlaBoardProps {
  g: BoardGeom;
  mySeat: number;
  /** The actual board. */
  board: Board;
  /** Drawn instead of `board`: the board without the dragged checker, or the result of a drag that is being sent. */
  display?: Board | null;
  /**
   * While set, its `base` board is drawn in place of `board`, unless `display` is given, and the
   * moving checker is drawn on top.
   */
  flight: Flight | null;
  onLanded(flight: Flight): void;
  /**
   * Used for highlights and tap areas. The drag gesture has its own list, `dragSources`, so
   * tapping and dragging can be allowed separately.
   */
  sources: readonly CheckerSource[];
  dragSources: readonly CheckerSource[];
  selected: CheckerSource | null;
  targets: readonly MoveTarget[];
  /**
   * Takes precedence over `idleDice`, which in turn takes precedence over the empty slots.
   */
  dice?: ShownDice | null;
  /** Dice that are ready to be thrown. */
  idleDice?: readonly number[] | null;
  showSlots: boolean;
  decor: boolean;
  /**
   * Gets the absolute number of the point, not its number as seen by the viewer.
   */
  onPoint(point: number): void;
  onBar(): void;
  onOff(): void;
  onRoll(): void;
  drag: {
    onDragState(from: CheckerSource | null): void;
    onDrop(from: CheckerSource, to: CheckerTarget): void;
    onMiss(): void;
    targetsFor(from: CheckerSource): MoveTarget[];
  };
}

export function TavlaBoard(props: TavlaBoardProps) {
  const { g, board, display, flight, selected, targets, decor, drag, onRoll, idleDice } = props;
  // Narrows the number to the type 0 or 1. Any value other than 1 is shown from seat 0.
  const mySeat = props.mySeat === 1 ? 1 : 0;
  const { gesture, ghostStyle, hoverStyle } = useCheckerDrag({
    g,
    me: mySeat,
    sources: props.dragSources,
    rollable: Boolean(idleDice),
    handlers: {
      // Called with the source of the drag, and pairs each target with the spot where the checker
      // would land. The spots are worked out on the actual `board`, not on `display`, which may
      // already lack the dragged checker.
      plan: (from) =>
        drag.targetsFor(from).map(({ to }) => ({ to, at: getCheckerLandingXY(g, mySeat, board, mySeat, to) })),
      home: (from) => topCheckerXY(g, mySeat, board, from),
      onDragState: drag.onDragState,
      onDrop: drag.onDrop,
      onMiss: drag.onMiss,
      onFling: onRoll,
    },
  });
  // Either `false` or the pulse style. It stays off while nothing is selected and there are no
  // targets, even with `decor` on.
  const glow = decor && (selected !== null || targets.length > 0) && GLOW_PULSE;
  const s = Math.min(g.ua, g.ub);
  // Holds the newest props, so the callbacks below can stay the same and still call the current
  // handlers when a press happens.
  const latest = useLatest(props);
  // Keep the same callbacks, because new ones would re-render the tap areas each time.
  const press = useMemo(
    () => ({
      point: (abs: number) => latest.current.onPoint(abs),
      bar: () => latest.current.onBar(),
      off: () => latest.current.onOff(),
      dice: () => latest.current.onRoll(),
    }),
    [latest],
  );

  // Later children are painted over earlier ones, so highlights of targets lie under the checkers
  // and tap areas lie above both. The flying checker is keyed by flight, so a new flight mounts a
  // fresh one instead of continuing the last. The ghost is 6 pixels larger than a checker, which
  // leaves a margin of 3 on each side, and its shadow is inset by the same 3.
  return (
    <GestureDetector gesture={gesture}>
      <View
        testID="tavla-drag"
        collapsable={false}
        style={[styles.board, { width: g.w, height: g.h, borderRadius: 16 * s }]}
      >
        <EmptyBoard g={g} />
        <MoveTargetHighlights g={g} mySeat={mySeat} targets={targets} glow={glow} />
        <CheckerLayer g={g} mySeat={mySeat} board={display ?? flight?.base ?? board} />
        <MoveHighlights {...{ g, mySeat, board, selected, targets, glow }} sources={props.sources} />
        <Dice g={g} dice={props.dice} idleDice={idleDice} showSlots={props.showSlots} decor={decor} />
        {flight ? <FlyingChecker key={flight.id} {...{ g, mySeat, flight }} onLanded={props.onLanded} /> : null}
        <TapAreaLayer {...{ g, mySeat, board, selected, targets, idleDice, press }} sources={props.sources} />
        <View style={[styles.layer, LAYER.ghost]}>
          <Animated.View
            style={[styles.hover, { width: 1.45 * g.d, height: 1.45 * g.d, borderRadius: 0.73 * g.d }, hoverStyle]}
          />
          <Animated.View testID="tavla-ghost" style={[styles.ghost, { width: g.d + 6, height: g.d + 6 }, ghostStyle]}>
            <View style={[styles.ghostShadow, { borderRadius: g.r }]} />
            <CheckerPicture size={g.d + 6} r={g.r} ivory prefix="drag" />
          </Animated.View>
        </View>
      </View>
    </GestureDetector>
  );
}

type DiceProps = Pick<TavlaBoardProps, 'g' | 'dice' | 'idleDice' | 'showSlots' | 'decor'>;

const Dice = memo(function Dice({ g, dice, idleDice, showSlots, decor }: DiceProps) {
  // Without dice, or with an empty list, two positions are used, for idle dice or slots. Otherwise
  // there is one position for each value, so four values give four dice. The throw's key is part
  // of each element's key, so a new throw mounts new dice even if the values repeat.
  return (
    <View style={styles.layer}>
      {diceXY(g, dice?.values.length || 2).map(({ x, y }, index) => {
        const die = { size: g.die, index };
        return (
          <CentredAt key={`${dice?.key}:${index}`} x={x} y={y} size={g.die}>
            {dice ? (
              <RollingDie
                {...die}
                value={dice.values[index]}
                used={dice.used[index]}
                navy={dice.navy}
                roll={dice.roll}
              />
            ) : idleDice ? (
              <IdleDie {...die} value={idleDice[index]} decor={decor} />
            ) : showSlots ? (
              <DieSlot {...die} />
            ) : null}
          </CentredAt>
        );
      })}
    </View>
  );
});

/** A ring that grows and fades where a checker was hit. */
export function HitFlash({ g, at, mySeat }: { g: BoardGeom; at: { key: number; abs: number }; mySeat: number }) {
  const progress = useSharedValue(0);
  const { key } = at;
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs once for each hit
  useEffect(() => {
    // After a hit the value rests at 1, so it has to return to 0 before the next one, or the ring
    // would stay invisible. The effect depends on `key`, not on the point, so two hits on the same
    // point both show.
    progress.value = 0;
    progress.value = withTiming(1, { duration: 700, easing: Easing.out(Easing.quad) });
    return () => cancelAnimation(progress);
  }, [key, progress]);
  // Over 700 ms the ring goes from opaque to invisible while its scale rises from 0.6 to 1.5.
  const fading = useAnimatedStyle(() => ({
    opacity: 1 - progress.value,
    transform: [{ scale: 0.6 + 0.9 * progress.value }],
  }));
  const { x, y } = checkerXY(g, toPersp(mySeat, at.abs), 0, 1);
  // The size at scale 1, in checker diameters. With the scaling, the ring grows from 0.96 to 2.4
  // diameters, and subtracting half the size keeps it centred on the checker's position.
  const size = 1.6 * g.d;
  return (
    <Animated.View
      testID="tavla-hit"
      style={[
        styles.hit,
        { left: x - size / 2, top: y - size / 2, width: size, height: size, borderRadius: size / 2 },
        fading,
      ]}
    />
  );
}

/**
 * `layer` ignores touches, so the dice and the ghost never block the tap areas or the drag.
 */
const styles = StyleSheet.create({
  board: { backgroundColor: '#2A1508', boxShadow: '0px 10px 22px rgba(0, 0, 0, 0.5)' },
  layer: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  ghost: { position: 'absolute', left: 0, top: 0 },
  // Light comes from above, so the shadow of a lifted checker falls below it.
  ghostShadow: {
    position: 'absolute',
    left: 3,
    top: 3,
    right: 3,
    bottom: 3,
    boxShadow: '0px 14px 14px rgba(20, 8, 0, 0.55)',
  },
  hover: {
    position: 'absolute',
    left: 0,
    top: 0,
    borderWidth: 3,
    borderColor: '#FEF3C7',
    backgroundColor: 'rgba(254, 243, 199, 0.22)',
    boxShadow: '0px 0px 14px rgba(252, 211, 77, 0.9)',
  },
  hit: {
    position: 'absolute',
    borderWidth: 3,
    borderColor: TV.coral,
    backgroundColor: 'rgba(232, 93, 76, 0.28)',
    pointerEvents: 'none',
  },
});
