/*
 * Draws a card table in the waiting room and works out two facts about the match: its format as
 * text and the partner's seat. CardTable lays the gradients out in real size, then places a canvas
 * of fixed size FELT_W by FELT_H in the middle and scales it, so the drawing, seats and countdown
 * can use fixed coordinates. The resulting scale also goes down through LobbySceneScaleContext,
 * for parts that depend on the real size. Seats pairs each seat of the controls with a place on
 * the felt and a tap action.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { okeyFormatOf, okeyStartOf } from '../../core/catalog';
import { AppGradient } from '../../ui/AppGradient';
import { CardSeat } from './CardSeat';
import { COUNTDOWN_SIZE, CountdownRing } from './CountdownRing';
import { FELT_H, FELT_W } from './feltParts';
import type { LobbyControls } from './lobbyControls';
import { abs, angle, type LobbyFelt, type LobbyLook } from './lobbyLooks';
import { Pulse } from './lobbyMotion';
import { LobbySceneScaleContext, Radial, smallTextScale } from './sceneParts';
import { cardSlots } from './seatGeometry';
import { seatTapAction } from './seatParts';

export interface LobbySceneProps {
  c: LobbyControls;
  look: LobbyLook;
  /**
   * Outer width of the scene. The height isn't passed but derived from `k`, so both values must
   * belong to the same layout.
   */
  width: number;
  /** The scale of the scene. */
  k: number;
}

const RIM_WIDTH = 7;
const RIM_ANGLE = angle(165);

interface CardTableProps extends LobbySceneProps {
  /** The drawing on the felt. */
  Decor: (props: LobbyTableCenterProps) => ReactNode;
  /** Flattens the pool of light. */
  low?: boolean;
}

export interface LobbyTableCenterProps {
  c: LobbyControls;
  felt: LobbyFelt;
}

/** The waiting room of all games except the voice games: the felt with its drawing, and the seats around it. */
export function CardTable({ c, look, width, k, Decor, low = false }: CardTableProps) {
  // A look may come without a felt; then the table draws nothing at all.
  const { felt } = look;
  if (!felt) return null;
  const height = Math.round(FELT_H * k);
  const rimWidth = felt.rim ? RIM_WIDTH : 0;
  const feltSize = { width: width - 2 * rimWidth, height: height - 2 * rimWidth };
  // The rim takes space from the felt, so the canvas shrinks by the tighter of the two ratios. For
  // a scene of 300 by 200 with a rim, the felt is 286 by 186; the ratios are 0.953 and 0.93, so
  // the scale is 0.93 * k. Without a rim both ratios are 1 and the scale is `k`.
  const scale = k * Math.min(feltSize.width / width, feltSize.height / height, 1);
  // With a rim, the felt lies 7 units inside the body's corner of 28, so it needs a smaller radius
  // for the two curves to run about parallel.
  const radius = felt.rim ? 22 : 28;
  // The canvas is positioned at its unscaled size, possibly with negative offsets, and stays
  // centred because a transform scales around the middle. The countdown frame is outside the felt
  // view, whose hidden overflow would cut it off: it reaches 4 units beyond the scene, hence its
  // radius of 28 + 4 = 32.
  return (
    <View style={{ width, height }}>
      <View style={[styles.body, { backgroundColor: felt.felt[2] }]}>
        {felt.rim ? <AppGradient colors={felt.rim} {...RIM_ANGLE} style={styles.rim} /> : null}
      </View>
      <View style={[styles.felt, abs(rimWidth, rimWidth, feltSize.width, feltSize.height), { borderRadius: radius }]}>
        <AppGradient colors={felt.felt} locations={FELT_STOPS} style={StyleSheet.absoluteFill} />
        <FeltLights felt={felt} low={low} />
        <View style={[styles.line, { borderColor: felt.line }]} />
        <View
          style={[
            styles.canvas,
            abs((feltSize.width - FELT_W) / 2, (feltSize.height - FELT_H) / 2, FELT_W, FELT_H),
            { transform: [{ scale }] },
          ]}
        >
          <LobbySceneScaleContext value={scale}>
            <View style={[styles.decor, c.counting && styles.behind]}>
              <Decor c={c} felt={felt} />
            </View>
            <Seats c={c} felt={felt} textScale={smallTextScale(scale)} />
            {c.counting ? <CountdownRing style={styles.countdown} /> : null}
          </LobbySceneScaleContext>
        </View>
      </View>
      {c.counting ? <LobbyCountdownFrame radius={32} /> : null}
    </View>
  );
}

/**
 * One stop for each of the three felt colours, so a felt needs exactly three.
 */
const FELT_STOPS = [0, 0.52, 1];

/** The pool of light on the felt, and the darkening towards its edge. */
const FeltLights = ({ felt, low }: { felt: LobbyFelt; low: boolean }) => (
  <>
    <Radial
      rx={0.64}
      ry={low ? 0.46 : 0.5}
      stops={[
        [0, felt.glow[0]],
        [0.6, felt.glow[1]],
        [1, felt.glow[1], 0],
      ]}
    />
    <Radial
      rx={0.75}
      ry={0.75}
      stops={[
        [0.55, felt.vignette, 0],
        [1, felt.vignette],
      ]}
    />
  </>
);

/** A gold frame around the scene during the countdown. */
export const LobbyCountdownFrame = ({ radius }: { radius: number }) => (
  <Pulse duration={1000} from={0.35} scaleFrom={1} scaleTo={1} style={[styles.frame, { borderRadius: radius }]} />
);

type Match = Pick<LobbyControls, 'game' | 'lobbyTable'>;

/** Returns the format of a 101 or Okey match, as shown on the felt. */
export function okeyMatchFormatText({ game, lobbyTable }: Match): string {
  const rounds = lobbyTable?.rounds;
  if (game === 'okey') {
    // Without a table or a number of rounds, 20 stands in. Both calls must use the same fallback,
    // or the format and the points could disagree.
    return okeyFormatOf(rounds ?? 20) === 'tek' ? 'TEKLİ · TEK EL' : `PUANLI · ${okeyStartOf(rounds ?? 20)} PUAN`;
  }
  // Gives at least one hand: a missing value becomes NaN and then 1, 0 also becomes 1, and 5 stays
  // 5.
  const hands = Math.max(1, Number(rounds) || 1);
  return `${hands} EL · ${lobbyTable?.mode === 'ESLI' ? 'EŞLİ' : 'TEKLİ'}`;
}

/** Returns the partner's seat, across from the player, or null if there are no partners. */
export function partnerSeat({ game, lobbyTable, options, mySeat }: Match & Pick<LobbyControls, 'options' | 'mySeat'>) {
  const hasPartners = game === 'batak' ? options.pairs === 1 : game === 'okey101' && lobbyTable?.mode === 'ESLI';
  // Assumes four seats numbered from 0: seat 0 faces 2, and seat 3 faces (3 + 2) % 4 = 1.
  return hasPartners ? (mySeat + 2) % 4 : null;
}

function Seats({ c, felt, textScale }: { c: LobbyControls; felt: LobbyFelt; textScale: number }) {
  const slots = cardSlots(c.game, c.total);
  const partner = partnerSeat(c);
  // The place on the felt follows the position in `around`, but key and partner go by seat number,
  // so a seat keeps its component state if the order changes. With more seats than places, the
  // extra ones share the last place; `slots` must not be empty.
  return c.around.map((view, index) => (
    <CardSeat
      key={view.seat}
      slot={slots[Math.min(index, slots.length - 1)]}
      view={view}
      look={felt}
      textScale={textScale}
      isPartner={view.seat === partner}
      onTap={seatTapAction(c, view)}
    />
  ));
}

const styles = StyleSheet.create({
  body: { ...StyleSheet.absoluteFill, borderRadius: 28, boxShadow: '0 10px 20px rgba(15,23,42,0.28)' },
  rim: { ...StyleSheet.absoluteFill, borderRadius: 28 },
  felt: { overflow: 'hidden' },
  line: { position: 'absolute', top: 6, right: 6, bottom: 6, left: 6, borderRadius: 22, borderWidth: 1 },
  canvas: { pointerEvents: 'box-none' },
  decor: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  // Dims the drawing under the countdown, but not the seats.
  behind: { opacity: 0.4 },
  countdown: abs((FELT_W - COUNTDOWN_SIZE) / 2, (FELT_H - COUNTDOWN_SIZE) / 2),
  frame: {
    position: 'absolute',
    top: -4,
    right: -4,
    bottom: -4,
    left: -4,
    borderWidth: 3,
    borderColor: '#FFC542',
    backgroundColor: 'rgba(255,197,66,0.08)',
  },
});
