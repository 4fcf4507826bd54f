/*
 * Draws the parts of the home screen that depend on the selected game: a panel with its name and
 * figures, a row with the play button, and two cards for joining or creating a table. The game key
 * is looked up in GAMES and STAGE_LOOK while rendering, and a state other than 'on' turns play and
 * table creation into a "coming soon" form. Presses go straight to the callbacks from the parent,
 * and nothing here keeps state. The components are memoized, so they depend on the parent passing
 * the same callback and stats references between renders. The fixed gradients and icons are module
 * constants for the same reason.
 */
import { memo, type ReactElement } from 'react';
import { StyleSheet, View } from 'react-native';
import { stageLightPictures } from '../assets/stage';
import { GAMES, type GameKey, type GameState } from '../core/catalog';
import { Text } from '../ui/boxedText';
import { COIN_IMAGE } from '../ui/Coin';
import { FitText } from '../ui/FitText';
import { Picture } from '../ui/Picture';
import {
  abs,
  countText,
  Grad,
  IconGrid,
  IconLock,
  IconPeople,
  IconPlay,
  IconPlus,
  IconQuestion,
  IconSmallChevron,
  IconTable,
  Shine,
} from '../ui/stageKit';
import { TintedImage } from '../ui/TintedImage';
import { colors } from '../ui/theme';
import { useReadOut } from '../ui/useReadOut';
import { StageButton } from './StageButton';
import { roomRange, STAGE_LOOK, seatedText, type TableAndPlayerCounts, tint } from './stageLook';

/**
 * The key selects the texts and colours, while the state decides what can be pressed. Code here
 * compares the state only with 'on', so any other value is treated as not yet playable.
 */
interface GameProps {
  game: GameKey;
  state: GameState;
}

/**
 * The fee text in `meta` is a fallback: it is shown only for a game that has no room range.
 */
interface GamePanelProps extends GameProps {
  /** Null until the tables are loaded. */
  stats: TableAndPlayerCounts | null;
  /** The lowest and highest fee, formatted. */
  meta: string;
  onHowTo: () => void;
  onTables: () => void;
}

/** Name, description and key figures of the selected game. */
export const GamePanel = memo(function GamePanel({ game, state, stats, meta, onHowTo, onTables }: GamePanelProps) {
  // The accent colour `vurgu` has to be in the six-digit form #RRGGBB, because the markup below
  // appends two hex digits for the opacity. For example, 4D is 77 of 255, about 30 %, for the
  // glow, and 00 makes both ends of the top edge fade out. A name such as "red" or an rgba() value
  // would give an invalid colour.
  const look = STAGE_LOOK[game];
  const { name } = GAMES[game];
  useReadOut(name);
  // `stats` is passed on even while it is null, so seatedText has to supply a text for the time
  // before the tables are loaded. The result is used twice, in the first pill and in its
  // accessibility label, which keeps what is seen and what is read out the same.
  const seated = seatedText(stats, state);
  // The second pill has two forms, chosen by whether the game has a room range. If the range were
  // "2-4", the pill would read "Oda: 2-4" beside the people icon. Without a range it shows the
  // fees beside a coin. The icon in the markup tests `room` again, so text and icon must keep
  // depending on the same value.
  const room = roomRange(game);
  const info = room ? `Oda: ${room}` : meta;
  return (
    <Grad colors={PANEL} style={styles.panel}>
      <TintedImage source={stageLightPictures.glow} color={`${look.vurgu}4D`} style={styles.panelLight} />
      <Grad colors={[`${look.vurgu}00`, look.vurgu, `${look.vurgu}00`]} deg={90} style={styles.panelEdge} />
      <Text accessibilityRole="header" numberOfLines={1} style={[styles.title, { textShadowColor: tint(look, 0.6) }]}>
        {name}
      </Text>
      <Text numberOfLines={1} style={styles.description}>
        {look.aciklama}
      </Text>
      <View style={styles.pills}>
        <StageButton
          accessibilityLabel={`${seated}, ${name} masaları`}
          hitSlop={SLOP}
          onPress={onTables}
          heldOpacity={0.8}
          heldScale={1}
          style={styles.pill}
        >
          <View style={[styles.dot, { backgroundColor: state === 'on' ? '#34D399' : '#FCD34D' }]} />
          <Text numberOfLines={1} style={styles.pillText}>
            {seated}
          </Text>
        </StageButton>
        <View style={styles.pill}>
          {room ? <IconPeople /> : <Picture source={COIN_IMAGE} whole style={styles.coin} />}
          <Text numberOfLines={1} style={styles.pillText}>
            {info}
          </Text>
        </View>
      </View>
      <StageButton
        accessibilityLabel={`${name} nasıl oynanır`}
        hitSlop={4}
        onPress={onHowTo}
        heldOpacity={0.88}
        heldScale={0.97}
        style={styles.howTo}
      >
        {QUESTION_ICON}
      </StageButton>
    </Grad>
  );
});

interface PlayRowProps extends GameProps {
  onAllGames: () => void;
  onPlay: () => void;
  /** Leaves out the shine that passes over the play button. */
  still: boolean;
}

/**
 * The row keeps its shape in both states, as the play button and its "coming soon" replacement
 * share the `play` and `flexible` styles. The replacement is a plain View without a press handler.
 * It still has the button role and aria-disabled, so that a screen reader announces it as a button
 * that can't be used. The button for the list of games works in either state.
 */
export const PlayRow = memo(function PlayRow({ game, state, onAllGames, onPlay, still }: PlayRowProps) {
  const { name } = GAMES[game];
  return (
    <View style={styles.row}>
      <AllGamesButton onPress={onAllGames} />
      {state === 'on' ? (
        <StageButton
          accessibilityLabel={`${name}: hemen oyna`}
          onPress={onPlay}
          heldOpacity={0.88}
          heldScale={0.97}
          style={styles.flexible}
        >
          <Grad colors={CORAL} deg={90} style={styles.play}>
            <PlayLights still={still} />
            <View style={styles.playIcon}>
              <IconPlay />
            </View>
            <Text style={styles.playText}>Hemen Oyna</Text>
            <View style={styles.playFoot} />
          </Grad>
        </StageButton>
      ) : (
        <View
          accessible
          accessibilityRole="button"
          accessibilityLabel={`${name} çok yakında`}
          aria-disabled
          style={styles.flexible}
        >
          <Grad colors={AMBER} deg={90} style={[styles.play, styles.soon]}>
            <IconLock size={16} />
            <Text style={styles.soonText}>Çok yakında</Text>
          </Grad>
        </View>
      )}
    </View>
  );
});

// The next two components don't depend on the selected game. Memoized, they don't re-render when the ring turns.

const AllGamesButton = memo(function AllGamesButton({ onPress }: { onPress: () => void }) {
  // The memo holds only while `onPress` is the same function. PlayRow hands over its own
  // `onAllGames` unchanged, so the parent has to keep that callback stable; an arrow function
  // created in each render would cancel the benefit.
  return (
    <StageButton accessibilityLabel="Tüm oyunlar" onPress={onPress} heldOpacity={0.88} heldScale={0.97}>
      <Grad colors={GLASS} style={styles.all}>
        <View style={styles.allShine} />
        <IconGrid />
        <FitText style={styles.allText}>Tüm Oyunlar</FitText>
      </Grad>
    </StageButton>
  );
});

/**
 * Setting `still` unmounts the shine instead of pausing it, and the white glow stays. When `still`
 * becomes false again, a new shine is mounted.
 */
const PlayLights = memo(function PlayLights({ still }: { still: boolean }) {
  return (
    <>
      <TintedImage source={stageLightPictures.glow} color="rgba(255,255,255,0.3)" style={styles.playLight} />
      {still ? null : <Shine />}
    </>
  );
});

interface TableCardsProps extends GameProps {
  /** Null until the tables are loaded. */
  stats: TableAndPlayerCounts | null;
  onTables: () => void;
  /**
   * Reached only when the state is 'on', because the card is disabled otherwise. `onTables` has no
   * such condition and can be called for a game that isn't open yet.
   */
  onCreate: () => void;
}

/** Cards for choosing a table and for creating one. */
export const TableCards = memo(function TableCards({ game, state, stats, onTables, onCreate }: TableCardsProps) {
  const { name } = GAMES[game];
  // This affects only the card for creating a table: its label, its text and whether it can be
  // pressed. The chip with the number of open tables depends on `stats` instead. While that is
  // null, both the chip and the number in the label are left out, but a loaded count of 0 still
  // shows them, since the test is on the object and not on the number.
  const open = state === 'on';
  return (
    <View style={styles.cards}>
      <StageButton
        accessibilityLabel={`Masa seç: ${name}${stats ? `, ${stats.open} açık masa` : ''}`}
        onPress={onTables}
        heldOpacity={0.9}
        heldScale={0.98}
        style={styles.card}
      >
        <CardLight color="rgba(232,93,76,0.3)" />
        <View style={styles.cardTop}>
          <CardIcon colors={CORAL_TILE}>{TABLE_ICON}</CardIcon>
          {stats ? (
            <View style={styles.cardChip}>
              <View style={[styles.chipDot, styles.green]} />
              <Text style={styles.chipText}>{`${countText(stats.open)} açık`}</Text>
            </View>
          ) : null}
        </View>
        <CardText title="Masa Seç" text="Açık masaya hemen otur" />
      </StageButton>
      <StageButton
        accessibilityLabel={open ? `Masa kur: ${name}` : `${name} masası çok yakında`}
        disabled={!open}
        onPress={onCreate}
        heldOpacity={0.9}
        heldScale={0.98}
        style={styles.card}
      >
        <CardLight color="rgba(245,197,66,0.3)" />
        <View style={styles.cardTop}>
          <CardIcon colors={GOLD_TILE}>{PLUS_ICON}</CardIcon>
          {PRIVATE_CHIP}
        </View>
        <CardText title="Masa Kur" text={open ? `${name} masası kur` : 'Çok yakında açılıyor'} />
      </StageButton>
    </View>
  );
});

/**
 * The glow sits partly above the top edge of the card and is cut off by the card's `overflow:
 * 'hidden'`. Its style sets pointerEvents to 'none', so it doesn't take touches away from the
 * card.
 */
const CardLight = memo(function CardLight({ color }: { color: string }) {
  return <TintedImage source={stageLightPictures.glow} color={color} style={styles.cardLight} />;
});

/**
 * Memo compares `children` by reference as well. That works here because the callers pass icon
 * elements and colour lists created once at module level; JSX written inline would be a new
 * element in each render.
 */
const CardIcon = memo(function CardIcon({ colors, children }: { colors: readonly string[]; children: ReactElement }) {
  return (
    <Grad colors={colors} style={styles.cardIcon}>
      {children}
    </Grad>
  );
});

/**
 * The chevron after the title is not a button of its own. The StageButton around the whole card
 * handles the press.
 */
const CardText = ({ title, text }: { title: string; text: string }) => (
  <>
    <View style={styles.cardTitle}>
      <Text style={styles.cardTitleText}>{title}</Text>
      {MORE_ICON}
    </View>
    <Text numberOfLines={1} style={styles.cardText}>
      {text}
    </Text>
  </>
);

const CORAL_TILE = [colors.primary, '#F2874A'];
const GOLD_TILE = ['#F5C542', '#F5A524'];
/**
 * The white of PANEL and GLASS is mostly transparent, so whatever lies behind the panel and the
 * button shows through.
 */
const PANEL = ['rgba(255,255,255,0.10)', 'rgba(255,255,255,0.035)'];
const GLASS = ['rgba(255,255,255,0.13)', 'rgba(255,255,255,0.04)'];
const CORAL = [colors.primary, '#EE6F4A', '#F2874A'];
const AMBER = ['rgba(217, 119, 6, 0.60)', 'rgba(245, 158, 11, 0.38)'];
/**
 * Enlarges the touch area of the tables pill, which is only 26 high: 8 + 26 + 8 gives 42. The
 * sides are not extended, so the area doesn't reach over the second pill, 8 away.
 */
const SLOP = { top: 8, bottom: 8 };

/**
 * A few values belong together. `all` and `play` are both 54 high, so the two buttons of the row
 * line up. Both the pills and their texts may shrink, so that long texts are cut to one line
 * instead of pushing the pair beyond the panel's width.
 */
const styles = StyleSheet.create({
  flexible: { flex: 1 },
  panel: {
    alignItems: 'center',
    marginTop: 6,
    paddingTop: 14,
    paddingBottom: 14,
    paddingHorizontal: 14,
    borderRadius: 22,
    borderWidth: 1,
    borderColor: 'rgba(255,255,255,0.12)',
  },
  panelLight: { ...abs(55, -60, 260, 110), pointerEvents: 'none' },
  panelEdge: { position: 'absolute', top: 0, left: '18%', right: '18%', height: 1 },
  howTo: {
    position: 'absolute',
    top: 8,
    right: 8,
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 20,
    borderWidth: 1,
    borderColor: 'rgba(255,255,255,0.22)',
    backgroundColor: 'rgba(255,255,255,0.12)',
  },
  title: {
    maxWidth: 250,
    color: '#FFFFFF',
    fontSize: 28,
    lineHeight: 34,
    fontWeight: '900',
    textShadowOffset: { width: 0, height: 2 },
    textShadowRadius: 20,
  },
  description: { maxWidth: 320, marginTop: 2, color: 'rgba(255,255,255,0.68)', fontSize: 13, textAlign: 'center' },
  pills: { flexDirection: 'row', justifyContent: 'center', gap: 8, marginTop: 10, maxWidth: '100%' },
  pill: {
    flexShrink: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    height: 26,
    paddingHorizontal: 10,
    borderRadius: 13,
    borderWidth: 1,
    borderColor: 'rgba(255,255,255,0.10)',
    backgroundColor: 'rgba(8, 14, 30, 0.45)',
  },
  pillText: { flexShrink: 1, color: 'rgba(255,255,255,0.92)', fontSize: 12, fontWeight: '700' },
  dot: { width: 7, height: 7, borderRadius: 3.5 },
  coin: { width: 16, height: 16 },

  row: { flexDirection: 'row', gap: 10, marginTop: 12 },
  all: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    width: 136,
    height: 54,
    paddingHorizontal: 8,
    borderRadius: 18,
    borderWidth: 1,
    borderColor: 'rgba(255,255,255,0.16)',
  },
  allShine: { position: 'absolute', top: 0, left: 14, right: 14, height: 1, backgroundColor: 'rgba(255,255,255,0.18)' },
  allText: { flexShrink: 1, color: '#FFFFFF', fontSize: 14, fontWeight: '900' },
  play: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 10,
    height: 54,
    borderWidth: 0,
    borderRadius: 18,
  },
  playLight: { ...abs(-20, -40, 280, 62), pointerEvents: 'none' },
  playIcon: {
    width: 28,
    height: 28,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 14,
    backgroundColor: 'rgba(255,255,255,0.22)',
  },
  playText: {
    color: '#FFFFFF',
    fontSize: 18,
    fontWeight: '900',
    textShadowColor: 'rgba(140, 30, 14, 0.35)',
    textShadowOffset: { width: 0, height: 1 },
    textShadowRadius: 1,
  },
  playFoot: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    height: 3,
    backgroundColor: 'rgba(140, 30, 14, 0.22)',
  },
  soon: { borderWidth: 1, borderColor: 'rgba(252, 211, 77, 0.55)' },
  soonText: { color: '#FFFFFF', fontSize: 16, fontWeight: '900' },

  cards: { flexDirection: 'row', gap: 10, marginHorizontal: 16 },
  card: {
    flex: 1,
    padding: 12,
    overflow: 'hidden',
    borderRadius: 20,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: '#FFFFFF',
    boxShadow: '0 2px 8px rgba(27, 42, 74, 0.08)',
  },
  cardLight: { ...abs(110, -34, 110, 110), pointerEvents: 'none' },
  cardTop: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  cardIcon: { width: 34, height: 34, alignItems: 'center', justifyContent: 'center', borderWidth: 0, borderRadius: 11 },
  cardChip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    height: 20,
    paddingHorizontal: 8,
    borderRadius: 10,
    backgroundColor: '#F1F5F9',
  },
  chipDot: { width: 6, height: 6, borderRadius: 3 },
  green: { backgroundColor: '#34D399' },
  chipText: { color: '#334155', fontSize: 10, fontWeight: '900' },
  cardTitle: { flexDirection: 'row', alignItems: 'center', gap: 2, marginTop: 10 },
  cardTitleText: { color: colors.text, fontSize: 15, fontWeight: '900' },
  cardText: { marginTop: 1, color: colors.textMuted, fontSize: 11.5 },
});

/**
 * These elements are created once and shared by all renders, so React can skip them when a parent
 * re-renders. The components above may use them although they are declared later, because they
 * read them only when rendering, after the module has loaded.
 */
const QUESTION_ICON = <IconQuestion />;
const TABLE_ICON = <IconTable />;
const PLUS_ICON = <IconPlus size={18} color="#5B3A06" />;
const MORE_ICON = <IconSmallChevron color={colors.text} width={2.6} />;
/**
 * Has to stay below `styles`: the element reads `styles.cardChip` while the module loads, and
 * moving it above would throw a ReferenceError. The chip is shown on the creation card in either
 * state.
 */
const PRIVATE_CHIP = (
  <View style={styles.cardChip}>
    <IconLock size={10} color="#334155" width={2.6} />
    <Text style={styles.chipText}>Özel oda</Text>
  </View>
);
