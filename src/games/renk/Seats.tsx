/*
 * Draws another player's seat: an avatar with the turn countdown, a small fan of card backs, and
 * marks for a last card or a drawn card. OtherSeat builds the avatar and the extras once, then
 * arranges them as a row for the top seat or as a column at the sides. Lengths in the layout are
 * multiplied by `k` from the layout object, so the seat scales as one piece.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { GAME_THEME } from '../../table/gameLooks';
import { Countdown } from '../../table/match/countdown';
import { SeatAvatar } from '../../table/match/SeatAvatar';
import { TableText } from '../../table/match/tableText';
import { MiniBack } from './CardArt';
import type { OtherSeatSide, RenkLayout } from './layout';
import type { RenkViewPlayer } from './rules/view';

interface OtherSeatProps extends Pick<RenkViewPlayer, 'id' | 'name' | 'avatarUrl' | 'cardCount' | 'sonKart'> {
  connected: boolean;
  place: OtherSeatSide;
  /**
   * memo compares this by reference, so passing a new layout object on each render would redraw
   * the seat even if its numbers are equal.
   */
  L: RenkLayout;
  active: boolean;
  /** Whether the player has drawn a card and may still play it. */
  afterDraw: boolean;
  /** Set only for the seat on turn, so that the others don't re-render. */
  deadline?: number | null;
  serverNow?: number;
  /**
   * Divisor for the time left, so it must use the same unit as the countdown and must not be 0.
   * With 5000 left of 20000, the progress is 0.25.
   */
  turnMs: number;
}

export const OtherSeat = memo(function OtherSeat(props: OtherSeatProps) {
  const { id, name, avatarUrl, cardCount, sonKart, connected, place, L, active, afterDraw, turnMs } = props;
  const { k, land, topSeat, side, sideY } = L;
  const isTop = place === 'top';
  // The drawn-card text goes either under the avatar as its label or into the extras, never both.
  const isDrewTextBeside = isTop && land;
  const avatar = (
    <Countdown deadline={active ? props.deadline : undefined} serverNow={props.serverNow}>
      {(left) => (
        <SeatAvatar
          id={id}
          name={name}
          avatarUrl={avatarUrl}
          size={46 * k}
          active={active}
          progress={left == null ? undefined : left / turnMs}
          connected={connected}
          badge={cardCount}
          spokenText={sonKart ? 'son kart' : `${cardCount} kart`}
          badgeColor={sonKart ? '#E0452F' : GAME_THEME.renk.main}
          label={afterDraw && !isDrewTextBeside ? DREW_TEXT : undefined}
        />
      )}
    </Countdown>
  );
  const extras = (
    <>
      <CardFan count={cardCount} k={k} glow={sonKart} />
      {sonKart ? <SonKartTag k={k} /> : null}
      {afterDraw && isDrewTextBeside ? (
        <TableText size={10.5 * k} numberOfLines={1} style={styles.drew}>
          {DREW_TEXT}
        </TableText>
      ) : null}
    </>
  );
  // The box is 140 wide and starts 70 left of `topSeat.x`, which centres it there. Returning here
  // also leaves `place` as a side seat, which `side[place]` below relies on.
  if (isTop) {
    return (
      <View style={[styles.row, { left: topSeat.x - 70 * k, top: topSeat.y, width: 140 * k, gap: 5 * k }]}>
        <View style={[styles.centred, { width: 76 * k }]}>{avatar}</View>
        <View style={{ gap: 5 * k }}>{extras}</View>
      </View>
    );
  }
  return (
    <View style={[styles.column, { left: side[place] - 38 * k, top: sideY, width: 76 * k, gap: 4 * k }]}>
      {avatar}
      {extras}
    </View>
  );
});

const DREW_TEXT = 'kart çekti';
const MAX_FAN_CARDS = 5;

/** Shows how many cards a player holds, up to five. */
const CardFan = memo(function CardFan({ count, k, glow }: { count: number; k: number; glow: boolean }) {
  // Negative counts become 0 and large ones stop at five; the avatar's badge still gives the exact
  // count.
  const shown = Math.min(MAX_FAN_CARDS, Math.max(0, count));
  const step = shown === MAX_FAN_CARDS ? 9 : 7;
  // The first card takes 14 and each further one adds a step: three cards give 14 + 2 * 7 = 28,
  // five give 14 + 4 * 9 = 50.
  const width = shown === 0 ? 0 : 14 + (shown - 1) * step;
  return (
    <View aria-hidden importantForAccessibility="no-hide-descendants" style={{ width: width * k, height: 22 * k }}>
      {Array.from({ length: shown }, (_, i) => {
        // Distance from the middle of the fan. Five cards give -2 to 2, so they drop by 2, 1, 0,
        // 1, 2 and turn from -16 to 16 degrees. Four give -1.5 to 1.5, with drops 2, 1, 1, 2.
        const offset = i - (shown - 1) / 2;
        const drop = Math.abs(offset) >= 1.5 ? 2 : Math.abs(offset) >= 0.5 ? 1 : 0;
        const rotation = { transform: [{ rotate: `${offset * 8}deg` }] };
        return (
          <View key={i} style={[styles.fanCard, { left: i * step * k, top: drop * k }, rotation]}>
            <MiniBack width={14 * k} glow={glow && shown === 1} />
          </View>
        );
      })}
    </View>
  );
});

const SonKartTag = ({ k }: { k: number }) => (
  <LinearGradient
    colors={['#F472B6', '#C026D3']}
    style={[styles.tag, { height: 16 * k, borderRadius: 8 * k, paddingHorizontal: 6 * k }]}
  >
    <TableText size={8.5 * k} style={styles.heavy}>
      SON KART
    </TableText>
  </LinearGradient>
);

/**
 * `fanCard` turns around its bottom centre, so the cards spread at the top like a held hand.
 */
const styles = StyleSheet.create({
  row: { position: 'absolute', flexDirection: 'row', alignItems: 'center' },
  column: { position: 'absolute', alignItems: 'center' },
  centred: { alignItems: 'center' },
  drew: { fontWeight: '600', opacity: 0.75 },
  fanCard: { position: 'absolute', transformOrigin: '50% 100%' },
  tag: {
    alignSelf: 'center',
    alignItems: 'center',
    justifyContent: 'center',
    boxShadow: '0px 0px 8px rgba(244, 114, 182, 0.7)',
  },
  heavy: { fontWeight: '900' },
});
