/*
 * Draws another player's place at the table: avatar with turn clock, a small fan of card backs,
 * the card count and the tricks taken. `OppSeat` looks up its box in `geo.seats` by relative seat,
 * and the `mode` found there decides whether the cards sit beside the avatar or below it. Sizes
 * are written in design units and pass through `p`, apart from the fixed space for the turn ring.
 * `bid` is the switch between an ordinary seat and the contract holder, and it changes the pill,
 * the mark on the avatar and the spoken label together.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import Svg, { Rect } from 'react-native-svg';
import { GavelIcon } from '../../table/lobby/lobbyIcons';
import { Countdown } from '../../table/match/countdown';
import { SeatAvatar } from '../../table/match/SeatAvatar';
import { TableText } from '../../table/match/tableText';
import { CardBack } from '../cards/CardFace';
import { FlatLayer, poseAroundOrigin } from '../cards/layers';
import { type BatakGeometry, OTHERS_AVATAR_SIZE, TURN_RING_SPACE } from './geometry';
import { BATAK_BORDER_COLOR, CAPSULE_FILL, centredContentStyle, GOLD, PALE_GOLD, VIOLET } from './look';

type Scale = (u: number) => number;

const BACK_SIZE = { w: 14, h: 20 };
/**
 * Angles in degrees, from the leftmost card to the rightmost. `MiniFan` picks entries with a
 * formula that assumes exactly four per list.
 */
const ANGLES = { near: [-12, -4, 4, 12], wide: [-14, -5, 5, 14] };

interface MiniFanProps {
  p: Scale;
  count: number;
  wide: boolean;
}

/** Shows up to four card backs, which represent the whole hand. */
function MiniFan({ p, count, wide }: MiniFanProps) {
  // With a count of zero no backs are drawn, but the width below still falls back to one card, so
  // the number beside the fan keeps its distance.
  const n = Math.min(4, count);
  const step = wide ? 9 : 7;
  const angles = wide ? ANGLES.wide : ANGLES.near;
  return (
    <FlatLayer pad={p(8)} style={{ width: p(Math.max(BACK_SIZE.w, (n - 1) * step + BACK_SIZE.w)), height: p(22) }}>
      {Array.from({ length: n }, (_, i) => {
        // The outer cards sit 2 units lower, which gives the row its arch. With one or two cards,
        // every card counts as an outer one.
        const drop = i === 0 || i === n - 1 ? 2 : 0;
        // Spreads fewer cards over the same four angles, so the outer ones keep the full tilt.
        // Three cards use entries 0, 2 and 3, because 1.5 rounds up to 2, and two cards use 0 and
        // 3. `Math.max` avoids dividing by zero for a single card, which gets entry 0.
        const angle = angles[Math.round((i * 3) / Math.max(1, n - 1))];
        // The cards turn about the middle of their lower edge, but a `rotate` transform turns a
        // view about its centre. The pose makes up for that with a shifted position. It is worked
        // out in design units and scaled afterwards.
        const { x, y, rotate } = poseAroundOrigin(i * step, drop, BACK_SIZE.w, BACK_SIZE.h, angle, 0.5, 1);
        return (
          <View key={i} style={[styles.back, { left: p(x), top: p(y), transform: [{ rotate: `${rotate}deg` }] }]}>
            <CardBack width={p(BACK_SIZE.w)} height={p(BACK_SIZE.h)} glow="rgba(124, 58, 237, 0.6)" />
          </View>
        );
      })}
    </FlatLayer>
  );
}

export const TricksIcon = ({ size }: { size: number }) => (
  <Svg width={size} height={size} viewBox="0 0 24 24">
    <Rect x={8} y={2} width={13} height={18} rx={3} fill="#C4B5FD" fillOpacity={0.45} />
    <Rect x={3} y={5} width={13} height={18} rx={3} fill="#EDE9FE" />
  </Svg>
);

interface TricksPillProps {
  p: Scale;
  tricks: number;
  /** The contract that this seat has to make. */
  bid: number | null;
}

/**
 * Without a contract the pill reads like "3 el", and with one it reads like "3 / 7". The test is
 * against null, so a bid of 0 would still count as a contract.
 */
const TricksPill = ({ p, tricks, bid }: TricksPillProps) => (
  <View
    style={[
      styles.pill,
      bid !== null && styles.contract,
      { height: p(20), borderRadius: p(10), paddingHorizontal: p(7), gap: p(3) },
    ]}
  >
    {bid === null ? <TricksIcon size={p(11)} /> : <GavelIcon size={p(11)} color={GOLD} />}
    <TableText size={p(11)} style={[styles.digits, bid !== null && styles.pale]}>
      {bid === null ? `${tricks} el` : `${tricks} / ${bid}`}
    </TableText>
  </View>
);

interface OppSeatProps {
  geo: BatakGeometry;
  /**
   * Index into `geo.seats`. The player's own seat, 0, has no box there.
   */
  rel: 1 | 2 | 3;
  id: string;
  name: string;
  avatarUrl: string | null;
  connected: boolean;
  handCount: number;
  tricks: number;
  active: boolean;
  /** Set only for the seat on turn, so the others don't re-render. */
  deadline?: number | null;
  serverNow?: number;
  /**
   * Full length of a turn, in the same unit as the time left. The ring shows the quotient: 5000
   * left of 20000 gives 0.25.
   */
  turnMs: number;
  bid: number | null;
  /**
   * The seat's last bid or pass, during the bidding. It is part of the seat's label, because somebody who explores the
   * table by touch doesn't find the bubble.
   */
  said?: string;
  partner: boolean;
  showTricks: boolean;
}

/**
 * `memo` compares the props shallowly, so `geo` has to remain the same object between renders for
 * the memo to have any effect.
 */
export const OppSeat = memo(function OppSeat(props: OppSeatProps) {
  const { geo, rel, id, name, avatarUrl, connected, handCount, tricks, active, turnMs } = props;
  const { bid, said, partner, showTricks } = props;
  const { p } = geo;
  const { x, y, w, av, mode } = geo.seats[rel];
  // Diameter of the avatar with its ring. The ring's share is in points and doesn't scale, just as
  // in the geometry, so at scale 1 this is 44 + 10 = 54.
  const ringBox = p(OTHERS_AVATAR_SIZE) + TURN_RING_SPACE;
  // Height of the block with the cards: the fan (22), plus a gap (4) and the pill (20) when tricks
  // are shown. Change it together with those sizes, because the row layout centres the block by
  // it.
  const infoH = p(showTricks ? 46 : 22);
  const inRow = mode === 'row';
  // In a row, the block is centred on the ring and not on the whole seat. At scale 1 with tricks
  // shown, the margin is (54 - 46) / 2 = 4.
  const info = inRow
    ? { width: w - av, paddingLeft: p(6), marginTop: Math.max(0, (ringBox - infoH) / 2), gap: p(4) }
    : { width: w, marginTop: p(3), gap: p(mode === 'top' ? 6 : 4) };
  // The contract takes the place of the last thing said. A missing `said` and the empty string for
  // a seat that isn't on turn are filtered out before joining, so no stray commas are spoken.
  const spokenParts = [
    name,
    bid === null ? said : `ihale ${bid}`,
    `${tricks} el aldı`,
    `${handCount} kart`,
    active ? 'sıra onda' : '',
  ];
  // `accessible` turns the seat into a single element for screen readers, which is why the label
  // has to carry everything. Both marks are placed from `(av - ringBox) / 2`, the left edge of a
  // ring centred in the column. One hangs at the top and the other at the bottom, so a seat can
  // show both.
  return (
    <View
      accessible
      accessibilityLabel={spokenParts.filter(Boolean).join(', ')}
      style={[styles.seat, inRow && styles.row, { left: x, top: y, width: w }]}
    >
      <View style={{ width: av }}>
        <Countdown deadline={props.deadline} serverNow={props.serverNow}>
          {(left) => (
            <SeatAvatar
              id={id}
              name={name}
              avatarUrl={avatarUrl}
              size={p(OTHERS_AVATAR_SIZE)}
              active={active}
              progress={left === null ? undefined : left / turnMs}
              connected={connected}
            />
          )}
        </Countdown>
        {bid === null ? null : (
          <View style={[styles.mark, { left: (av - ringBox) / 2 - p(3), top: ringBox - p(18) }]}>
            <ContractHolderMark p={p} />
          </View>
        )}
        {partner ? (
          <View
            style={[
              styles.mark,
              styles.partner,
              { left: (av - ringBox) / 2 - p(9), top: p(-3), height: p(15), borderRadius: p(8) },
              { paddingHorizontal: p(5) },
            ]}
          >
            <TableText size={p(8.5)} style={styles.digits}>
              EŞİN
            </TableText>
          </View>
        ) : null}
      </View>
      <View style={[mode === 'top' ? styles.sideBySide : styles.stacked, inRow && styles.fromLeft, info]}>
        <View style={[styles.sideBySide, { gap: p(7) }]}>
          <MiniFan p={p} count={handCount} wide={mode !== 'side'} />
          <TableText size={p(12)} style={styles.digits}>
            {handCount}
          </TableText>
        </View>
        {showTricks ? <TricksPill p={p} tricks={tricks} bid={bid} /> : null}
      </View>
    </View>
  );
});

/** Marks the avatar of the player who has the contract. */
export const ContractHolderMark = ({ p }: { p: Scale }) => (
  <View style={[styles.disc, { width: p(20), height: p(20), borderRadius: p(10) }]}>
    <GavelIcon size={p(12)} color="#5B3A06" />
  </View>
);

/**
 * Later entries of a style array win, so `fromLeft` has to follow `stacked`, and `contract` has to
 * follow `pill`. Tabular digits keep the counts from shifting when a number changes.
 */
const styles = StyleSheet.create({
  seat: { position: 'absolute' },
  row: { flexDirection: 'row' },
  stacked: { alignItems: 'center' },
  fromLeft: { alignItems: 'flex-start' },
  sideBySide: { flexDirection: 'row', ...centredContentStyle },
  back: { position: 'absolute' },
  digits: { fontWeight: '900', fontVariant: ['tabular-nums'] },
  pale: { color: PALE_GOLD },
  pill: {
    flexDirection: 'row',
    ...centredContentStyle,
    backgroundColor: CAPSULE_FILL,
    borderWidth: 1,
    borderColor: BATAK_BORDER_COLOR,
  },
  contract: { backgroundColor: 'rgba(245, 197, 66, 0.16)', borderColor: GOLD },
  mark: { position: 'absolute' },
  partner: { ...centredContentStyle, backgroundColor: VIOLET, borderWidth: 1, borderColor: 'rgba(255, 255, 255, 0.6)' },
  disc: { ...centredContentStyle, backgroundColor: GOLD, boxShadow: '0px 2px 5px rgba(10, 4, 24, 0.5)' },
});
