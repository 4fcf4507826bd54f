/*
 * Shows the two panels in which the player decides something before play: the bid or pass, and
 * then the trump suit. Both wrap their buttons in `Panel`, which places the box from the geometry
 * and passes its title and subtitle on to be read out. They keep no game state of their own: the
 * allowed values come in as props, and a choice goes out through a callback. Each tap first asks
 * the panel's early tap check, and the callback runs only if that returns false.
 */
import { memo, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { briefName, SEAT_NAME_MAX } from '../../table/match/seatNames';
import { TableText } from '../../table/match/tableText';
import { useEarlyTapCheck } from '../../ui/doubleTap';
import { MultiTouchButton } from '../../ui/MultiTouchButton';
import { useReadOut } from '../../ui/useReadOut';
import { SuitIcon } from '../cards/suits';
import { SUIT_NAME, type Suit } from '../cards/suitsAndRanks';
import { CoinBg } from './Badges';
import type { BatakGeometry } from './geometry';
import { centredContentStyle, DIM_TEXT, PALE_GOLD } from './look';
import { DEALER_MUST_BID_TEXT, MAX_BID, MIN_BID } from './rules/cards';

interface PanelProps {
  geo: BatakGeometry;
  /**
   * Separate from `geo.panel`, because the bid panel may be wider than the default box. The
   * vertical position still comes from `geo.panel`.
   */
  box: { left: number; width: number };
  title: string;
  /**
   * Read out after the title, and cut off after two lines on screen.
   */
  sub: string;
  children: ReactNode;
}

function Panel({ geo: { p, panel }, box, title, sub, children }: PanelProps) {
  // The text is put together on every render, so a new highest bid also changes what is passed on
  // for reading out.
  useReadOut(`${title}. ${sub}`);
  // Portrait sets `top`, so the panel grows downwards. Landscape sets `bottom`, 6 units above the
  // hand, so a taller panel grows upwards and doesn't cover the cards.
  const verticalPosition = panel.bottom === undefined ? { top: panel.top } : { bottom: panel.bottom };
  return (
    <View
      style={[
        styles.panel,
        { left: box.left, width: box.width, borderRadius: p(22), paddingVertical: p(12), gap: p(9) },
        verticalPosition,
      ]}
    >
      <View style={{ gap: p(3) }}>
        <TableText accessibilityRole="header" size={p(16)} style={styles.title}>
          {title}
        </TableText>
        <TableText size={Math.max(10, p(11.5))} numberOfLines={2} style={[styles.sub, { marginHorizontal: p(12) }]}>
          {sub}
        </TableText>
      </View>
      {children}
    </View>
  );
}

interface BidPanelProps {
  geo: BatakGeometry;
  /**
   * Drawn in the given order. The values also serve as React keys, so they must be distinct.
   */
  values: readonly number[];
  /**
   * If false, the pass button is left out and a line below the bids explains why.
   */
  canPass: boolean;
  /** The bid to beat. */
  current: { name: string; bid: number } | null;
  disabled: boolean;
  onBid: (value: number) => void;
  onPass: () => void;
}

/**
 * The memo only helps if the callbacks and `values` keep their identity between renders.
 */
export const BidPanel = memo(function BidPanel(props: BidPanelProps) {
  const { geo, values, canPass, current, disabled, onBid, onPass } = props;
  const { p, panel } = geo;
  // One check serves all the buttons of the panel, passing included.
  const isEarlyTap = useEarlyTapCheck();
  // Without a bid to beat, the text gives the allowed range instead. The name is shortened so that
  // the sentence has a chance to fit in two lines.
  const sub = current
    ? `En yüksek: ${briefName(current.name, SEAT_NAME_MAX)} ${current.bid} · daha büyüğünü söyle ya da pas de`
    : `Kaç el alacağını söyle (${MIN_BID}–${MAX_BID})`;
  // `panel.bid` exists only in landscape, and only if a wider box fits between the side players'
  // bubbles. A button takes 50 units and a gap 6, so ten need 554 and fit the 600 unit box in one
  // row. The default 310 units hold five in a row (274), and the rest wrap.
  return (
    <Panel geo={geo} box={panel.bid ?? panel} title="İhale sırası sende" sub={sub}>
      <View style={[styles.grid, { gap: p(6) }]}>
        {values.map((value) => (
          <BidButton
            key={value}
            p={p}
            label={`İhale ${value}`}
            word={value}
            disabled={disabled}
            onPress={() => isEarlyTap() || onBid(value)}
          />
        ))}
        {canPass ? (
          <BidButton
            p={p}
            label="Pas"
            word="Pas"
            neutral
            disabled={disabled}
            onPress={() => isEarlyTap() || onPass()}
          />
        ) : null}
      </View>
      {canPass ? null : (
        <TableText size={p(11.5)} style={[styles.sub, styles.warm, { marginHorizontal: p(12) }]}>
          {DEALER_MUST_BID_TEXT}
        </TableText>
      )}
    </Panel>
  );
});

interface BidButtonProps {
  p: BatakGeometry['p'];
  /**
   * What a screen reader says, for example "İhale 7", where the button itself shows just the
   * number from `word`.
   */
  label: string;
  word: string | number;
  neutral?: boolean;
  disabled: boolean;
  onPress: () => void;
}

/**
 * The height never drops below 44 points, so the button stays easy to hit on a small table, while
 * the width keeps scaling. At a scale of 0.7 a button is 35 wide and 44 high. `pressed` comes last
 * so that its feedback applies to neutral buttons too.
 */
const BidButton = ({ p, label, word, neutral = false, disabled, onPress }: BidButtonProps) => (
  <MultiTouchButton
    accessibilityRole="button"
    accessibilityLabel={label}
    disabled={disabled}
    onPress={onPress}
    style={({ pressed }) => [
      styles.bid,
      neutral && styles.neutral,
      { width: p(50), height: Math.max(44, p(44)), borderRadius: p(14) },
      pressed && styles.pressed,
    ]}
  >
    <TableText size={p(neutral ? 15 : 19)} style={neutral ? styles.neutralText : styles.bidText}>
      {word}
    </TableText>
  </MultiTouchButton>
);

/**
 * The order in which the coins appear in the row.
 */
const TRUMPS: readonly Suit[] = ['H', 'D', 'C', 'S'];

interface TrumpPanelProps {
  geo: BatakGeometry;
  /**
   * Used only in the subtitle, as a reminder of how many tricks the player has to take.
   */
  bid: number;
  disabled: boolean;
  onPick: (suit: Suit) => void;
}

/**
 * Takes the default box even in landscape, because four coins don't need the wide one that the
 * bids may use.
 */
export const TrumpPanel = memo(function TrumpPanel({ geo, bid, disabled, onPick }: TrumpPanelProps) {
  const { p, panel } = geo;
  const isEarlyTap = useEarlyTapCheck();
  // The coin stops shrinking at 48 points, which happens below a scale of about 0.89. The icon and
  // the corner radius are derived from this size, not from `p`, so they stay in proportion to the
  // coin.
  const coinSize = Math.max(48, p(54));
  // The view around each coin has its own radius, because the shadow follows that view's outline
  // and would otherwise be square.
  return (
    <Panel geo={geo} box={panel} title="Kozu seç" sub={`İhale sende: ${bid} el almalısın`}>
      <View style={styles.trumps}>
        {TRUMPS.map((suit) => (
          <MultiTouchButton
            key={suit}
            accessibilityRole="button"
            accessibilityLabel={`Koz: ${SUIT_NAME[suit]}`}
            disabled={disabled}
            onPress={() => isEarlyTap() || onPick(suit)}
            style={({ pressed }) => [styles.trump, { gap: p(4) }, pressed && styles.pressed]}
          >
            <View style={[styles.coin, { borderRadius: coinSize / 2 }]}>
              <CoinBg size={coinSize} rim={p(2)}>
                <SuitIcon suit={suit} size={0.52 * coinSize} />
              </CoinBg>
            </View>
            <TableText size={p(12)}>{SUIT_NAME[suit]}</TableText>
          </MultiTouchButton>
        ))}
      </View>
      <View style={[styles.foot, { gap: p(5) }]}>
        <SuitIcon suit="S" size={p(11)} color={DIM_TEXT} />
        <TableText size={p(11)} style={styles.sub}>
          Koz, diğer bütün renkleri keser
        </TableText>
      </View>
    </Panel>
  );
});

/**
 * The panel's background is opaque, so the table doesn't show through behind the text. `neutral`
 * overrides only the colours of `bid`, and has to come after it in the style array.
 */
const styles = StyleSheet.create({
  panel: {
    position: 'absolute',
    backgroundColor: '#1E0E3E',
    borderWidth: 1,
    borderColor: 'rgba(196, 181, 253, 0.35)',
    boxShadow: '0px 14px 34px rgba(6, 2, 16, 0.6)',
  },
  title: { textAlign: 'center' },
  sub: { textAlign: 'center', color: DIM_TEXT, fontWeight: '600' },
  warm: { color: PALE_GOLD },
  grid: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center' },
  bid: {
    ...centredContentStyle,
    backgroundColor: '#6D28D9',
    borderWidth: 1,
    borderColor: 'rgba(221, 214, 254, 0.45)',
    boxShadow: '0px 3px 8px rgba(6, 2, 16, 0.4)',
  },
  bidText: { fontWeight: '900' },
  neutral: { backgroundColor: '#E2E8F0', borderColor: '#FFFFFF' },
  neutralText: { color: '#334155' },
  pressed: { opacity: 0.85, transform: [{ scale: 0.95 }] },
  trumps: { flexDirection: 'row', justifyContent: 'space-evenly' },
  trump: { alignItems: 'center' },
  coin: { boxShadow: '0px 5px 12px rgba(6, 2, 16, 0.45)' },
  foot: { flexDirection: 'row', ...centredContentStyle },
});
