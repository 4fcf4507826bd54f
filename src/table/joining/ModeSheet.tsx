/*
 * Draws a bottom sheet with a swipeable strip of mode cards, the fee of the selected mode and
 * buttons to play it or create a table. Everything on show derives from one game and one index
 * held in useModes: the strip reports a new index through choose, and the cards, dots, fee row and
 * play button render from the mode at that index. useSlide runs a single 0 to 1 value that drives
 * both the veil and the sheet. Closing by the veil, back or the close button animates first, while
 * navigating away or reaching the lobby calls onClose at once.
 */
import { useCallback, useEffect, useRef, useState } from 'react';
import {
  ActivityIndicator,
  Image,
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  ScrollView,
  StyleSheet,
  useWindowDimensions,
  View,
} from 'react-native';
import Animated, { Easing, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { GAMES, type GameKey } from '../../core/catalog';
import { useAppContent } from '../../core/content';
import { showTable } from '../../core/navigation';
import { useAppStore } from '../../core/store';
import { AppModal } from '../../ui/AppModal';
import { notTabbable } from '../../ui/aria';
import { ScalePress } from '../../ui/Buttons';
import { Text } from '../../ui/boxedText';
import { COIN_IMAGE } from '../../ui/Coin';
import { FitText } from '../../ui/FitText';
import { useAppSafeArea } from '../../ui/insets';
import { Pressable } from '../../ui/Pressable';
import { useDecorReduced } from '../../ui/reducedMotion';
import { scrollSnapCardStyle, scrollSnapStripStyle } from '../../ui/snap';
import {
  countText,
  DESIGN_W,
  Glow,
  Grad,
  IconCheck,
  IconClose,
  IconPeople,
  IconPlay,
  IconPlus,
  IconQuestion,
  IconSwipe,
  Scaled,
  Shine,
  stageScale,
} from '../../ui/stageKit';
import { colors } from '../../ui/theme';
import { MODE_ART_H, MODE_ART_W, MODE_SHEET_TILE_IMAGES, ModeArt, PulseOval } from './modeArt';
import { classicModes, feeRange, modeSeated, playClassicMode, type TileGame, type TileGameMode } from './okeyModes';

/**
 * The curve starts fast and settles slowly. Opening takes about twice as long as the 220 ms
 * closing.
 */
const SLIDE_IN = { duration: 450, easing: Easing.bezier(0.22, 1, 0.36, 1) };
/**
 * Must stay a little above UNMOUNT_AFTER_MS: with 220 against 200, the sheet goes about 20 ms
 * before the animation would end, so no finished, empty frame lingers on screen.
 */
const CLOSE_MS = 220;
/** Milliseconds until the sheet unmounts, shortly before its closing animation ends. */
const UNMOUNT_AFTER_MS = 200;
/**
 * Travel in design units, multiplied by the sheet's scale. It has to exceed SHEET_H plus the
 * bottom padding, or the sheet's top edge would still show at the start of the slide: 620 - 478
 * leaves 142 units for that padding.
 */
const SLIDE_DISTANCE = 620;

/**
 * Height of the content at scale 1. It limits the scale in a short window and is also the estimate
 * given to Scaled, so adjust it when rows are added or their heights change.
 */
const SHEET_H = 478;
/**
 * Minimum space above the sheet, where the screen behind it shows. In a short window, for example on a laptop, the
 * sheet shrinks to leave this much.
 */
const SPACE_ABOVE = 20;

/** Width of a card's slot in the strip. The selected card is in the middle. */
const SLOT = 256;
/**
 * Side padding that lets the first and last cards reach the middle too. Because of it, card i is
 * centred at scroll offset i * SLOT, which both the scrolling and the index calculation in Strip
 * rely on.
 */
const STRIP_MARGIN = (DESIGN_W - SLOT) / 2;
/** Milliseconds without movement after which the strip counts as stopped. */
const REST_MS = 80;

/**
 * tint and border are the dot colour at 10% and 28% opacity, so change the three together. ink is
 * a darker shade for the game's name on the tinted chip.
 */
const LOOKS: Record<TileGame, { tint: string; border: string; ink: string; dot: string }> = {
  okey101: { tint: 'rgba(232, 93, 76, 0.10)', border: 'rgba(232, 93, 76, 0.28)', ink: '#C2412F', dot: '#E85D4C' },
  okey: { tint: 'rgba(59, 130, 246, 0.10)', border: 'rgba(59, 130, 246, 0.28)', ink: '#1D4ED8', dot: '#3B82F6' },
};
/**
 * Gives the order of the tabs and the games that must both be on for the tabs to appear.
 */
const TILE_GAMES: TileGame[] = ['okey101', 'okey'];

/**
 * The parent owns whether the sheet is open; the sheet itself can only ask to be closed.
 */
interface ModeSheetProps {
  /** Null closes the sheet. */
  game: TileGame | null;
  /**
   * Has to set game to null. It runs after the closing animation, or directly when the player
   * leaves for another screen.
   */
  onClose: () => void;
  navigation: { navigate(route: 'GameHowTo' | 'CreateTable', params: { game: GameKey }): void };
}

/** Lets the player choose a mode of one of the tile games and play it, or go to the form for a new table. */
export function ModeSheet({ game: requestedGame, onClose, navigation }: ModeSheetProps) {
  // The game returned here can differ from requestedGame, because the tabs switch it without
  // telling the parent. Everything drawn below uses this one.
  const { game, setGame, modes, index, choose, busy, play } = useModes(requestedGame, onClose);
  // Openness comes from requestedGame and not from game, which keeps its last value after closing.
  const { shown, close } = useSlide(requestedGame !== null, busy, onClose);
  const { width, height } = useWindowDimensions();
  // Keeps 12 points under the buttons on devices whose safe area has no bottom inset.
  const bottomPadding = Math.max(12, useAppSafeArea().bottom);
  // Takes the smaller of the scale that fits the width and the one that fits the height. In a
  // window 500 high with a bottom padding of 12, the height allows (500 - 12 - 20) / 478, about
  // 0.98, even if the width would allow more.
  const s = Math.min(stageScale(width), (height - bottomPadding - SPACE_ABOVE) / SHEET_H);
  const veil = useAnimatedStyle(() => ({ opacity: shown.value }));
  // At shown 0 the sheet sits the whole distance below its place, and at 1 it is in place. The
  // distance is scaled by s so that it keeps its proportion to the sheet's height.
  const slide = useAnimatedStyle(() => ({ transform: [{ translateY: (1 - shown.value) * SLIDE_DISTANCE * s }] }));
  // This return must stay below all the hooks, since React needs the same hooks on every render.
  // The component remains mounted while it draws nothing, which is why the chosen modes outlive a
  // closed sheet.
  if (!requestedGame) return null;

  // Undefined when the game has no modes, because index is then -1. The glow and the fee row
  // disappear in that case and the play button is disabled.
  const mode: TileGameMode | undefined = modes[index];
  // Builds a press handler for a route. It skips the closing animation so that the modal does not
  // stay over the new screen, and it passes the game on show, which may be the one picked with the
  // tabs.
  const leaveTo = (route: 'GameHowTo' | 'CreateTable') => () => {
    onClose();
    navigation.navigate(route, { game });
  };
  return (
    <AppModal onBack={close}>
      <Animated.View style={[StyleSheet.absoluteFill, styles.veil, veil]}>
        <Pressable
          accessibilityLabel="Kapat, Oyna ekranına dön"
          {...notTabbable}
          onPress={close}
          style={StyleSheet.absoluteFill}
        />
      </Animated.View>
      <Animated.View
        accessibilityViewIsModal
        style={[
          styles.sheet,
          {
            maxWidth: DESIGN_W * s,
            borderTopLeftRadius: 28 * s,
            borderTopRightRadius: 28 * s,
            paddingBottom: bottomPadding,
          },
          slide,
        ]}
      >
        <Scaled s={s} estimate={SHEET_H}>
          {mode ? (
            <Glow key={mode.key} left={45} top={-50} width={300} height={130} color={mode.color} opacity={0.2} />
          ) : null}
          <View style={styles.handle} />
          <Head game={game} onHelp={leaveTo('GameHowTo')} onClose={close} />
          <Hint count={modes.length} game={game} onGame={setGame} />
          <Strip key={game} game={game} modes={modes} index={index} onChoose={choose} />
          <FeeRow mode={mode} />
          <View style={styles.buttons}>
            <ScalePress
              accessibilityLabel={`${GAMES[game].name} masası kur`}
              onPress={leaveTo('CreateTable')}
              style={styles.create}
            >
              <Grad colors={['#FFD978', '#F5B83D']} deg={135} style={styles.createSign}>
                <IconPlus size={14} color="#7A4A06" />
              </Grad>
              <Text style={styles.createText}>Masa kur</Text>
            </ScalePress>
            <PlayButton mode={mode} busy={busy} onPress={play} />
          </View>
        </Scaled>
      </Animated.View>
    </AppModal>
  );
}

/** Returns the game and mode that the sheet shows. Remembers the mode last chosen for each game. */
function useModes(requestedGame: TileGame | null, onClose: () => void) {
  // The same stakes feed the list of modes and the call that starts a game, so both work from one
  // set of content.
  const stakes = useAppContent((content) => content.stakes);
  // Holds the request seen in the last render, so that a change of the prop can be noticed while
  // rendering.
  const [previousRequest, setPreviousRequest] = useState(requestedGame);
  // The fallback only fills the state while the sheet is mounted closed; the first request
  // replaces it before anything shows.
  const [game, setGame] = useState<TileGame>(requestedGame ?? 'okey101');
  // One index per game, so switching tabs back and forth returns to the card left behind in each.
  const [chosenIndexes, setChosenIndexes] = useState<Record<TileGame, number>>({ okey101: 0, okey: 0 });
  const [busy, setBusy] = useState(false);
  // Setting state during render makes React render again before it draws the children, so the
  // sheet never flashes the previous game. The comparison stops this from looping. Closing is
  // recorded too: after 'okey', a switch to the other tab and null, a new request for 'okey'
  // counts as a change and selects okey again.
  if (requestedGame !== previousRequest) {
    setPreviousRequest(requestedGame);
    if (requestedGame) {
      setGame(requestedGame);
      // A newly opened sheet starts with a usable play button even if an earlier attempt has not
      // settled yet.
      setBusy(false);
    }
  }

  const modes = classicModes(game, stakes);
  // The stakes can change the list, so the remembered index is limited to it: 3 with two modes
  // gives 1, and an empty list gives -1. The stored number is left alone, so the old choice
  // returns if the list grows again.
  const index = Math.min(chosenIndexes[game], modes.length - 1);
  // Writes only the entry of the current game and keeps the other one. The functional update works
  // from the latest state, and the callback changes only when the game does.
  const choose = useCallback((next: number) => setChosenIndexes((held) => ({ ...held, [game]: next })), [game]);

  // Starts the selected mode and keeps the sheet locked until the attempt settles.
  async function play() {
    const mode = modes[index];
    if (!mode || busy) return;
    setBusy(true);
    // Handed to playClassicMode, which decides whether to call it. It closes the sheet first,
    // without the animation, so that the lobby is not covered.
    const toLobby = () => {
      onClose();
      showTable('Lobby');
    };
    // finally also runs after a rejection, so a failed attempt gives the button back instead of
    // leaving the spinner on.
    await playClassicMode(mode, toLobby, stakes).finally(() => setBusy(false));
  }
  // play is wrapped so that press handlers get a function that returns nothing rather than a
  // promise.
  return { game, setGame, modes, index, choose, busy, play: () => void play() };
}

/**
 * Animates the sheet in when open turns true and returns a close function that animates it out
 * before telling the parent.
 */
function useSlide(open: boolean, busy: boolean, onClose: () => void) {
  // 0 is hidden and 1 is fully open; the veil's opacity and the sheet's offset are both computed
  // from it.
  const shown = useSharedValue(0);
  // A ref, because the pending timer must survive renders without causing one.
  const closeTimer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => {
    if (!open) return;
    // Needed because leaving for another screen skips the closing animation and keeps the value at
    // 1. Without the reset the next opening would have nothing to animate.
    shown.value = 0;
    shown.value = withTiming(1, SLIDE_IN);
    // Runs when open turns false or the component unmounts. If the player closes the sheet and
    // leaves by a button within the 200 ms, the parent has already been told, and the pending
    // second onClose is dropped.
    return () => clearTimeout(closeTimer.current);
  }, [open, shown]);
  // Shared by the veil, the back action and the close button.
  const close = () => {
    // While a game is being started the sheet must stay, so these ways of closing do nothing.
    if (busy) return;
    shown.value = withTiming(0, { duration: CLOSE_MS });
    // Repeated presses restart the wait, so at most one onClose is pending.
    clearTimeout(closeTimer.current);
    closeTimer.current = setTimeout(onClose, UNMOUNT_AFTER_MS);
  };
  return { shown, close };
}

/**
 * The flexible gap takes the free width and pushes the two round buttons to the right edge. Their
 * hitSlop of 5 widens the 36-unit circles to a touch area of 46.
 */
const Head = ({ game, onHelp, onClose }: { game: TileGame; onHelp: () => void; onClose: () => void }) => {
  const { tint, border, ink } = LOOKS[game];
  return (
    <View style={styles.head}>
      <Text accessibilityRole="header" style={styles.title}>
        Mod seç
      </Text>
      <View style={[styles.gameChip, { backgroundColor: tint, borderColor: border }]}>
        <Image source={MODE_SHEET_TILE_IMAGES[game]} resizeMode="contain" style={styles.gameTile} />
        <Text numberOfLines={1} style={[styles.gameName, { color: ink }]}>
          {GAMES[game].name}
        </Text>
      </View>
      <View style={styles.gap} />
      <ScalePress accessibilityLabel="Nasıl oynanır" hitSlop={5} onPress={onHelp} style={styles.round}>
        <IconQuestion size={18} color={colors.primaryDark} />
      </ScalePress>
      <ScalePress accessibilityLabel="Kapat" hitSlop={5} onPress={onClose} style={styles.round}>
        <IconClose size={16} />
      </ScalePress>
    </View>
  );
};

interface HintProps {
  /**
   * Number of modes of the game on show. With one or none, the text leaves out the count and the
   * invitation to swipe.
   */
  count: number;
  game: TileGame;
  onGame: (game: TileGame) => void;
}

/**
 * Shows a short instruction and, when both games are available, the tabs that switch between them.
 */
function Hint({ count, game, onGame }: HintProps) {
  // A game without a setting counts as on. If either setting holds another value, the tabs are
  // hidden and the sheet stays with the requested game.
  const bothOpen = useAppStore(({ appSettings }) =>
    TILE_GAMES.every((key) => (appSettings[`game_state_${key}`] ?? 'on') === 'on'),
  );
  return (
    <View style={styles.hint}>
      <IconSwipe />
      <Text numberOfLines={1} style={styles.hintText}>
        {count > 1 ? `${count} mod · kaydır, birini seç` : 'Modu seç, hemen oyna'}
      </Text>
      {bothOpen ? (
        <View accessibilityRole="tablist" style={styles.switcher}>
          {TILE_GAMES.map((key) => (
            <Pressable
              key={key}
              accessibilityRole="tab"
              aria-selected={key === game}
              hitSlop={{ top: 8, bottom: 8 }}
              onPress={() => onGame(key)}
              style={[styles.tab, key === game && styles.tabOn]}
            >
              <View style={[styles.dot, { backgroundColor: LOOKS[key].dot }]} />
              <Text style={[styles.tabText, key === game && styles.tabTextOn]}>{GAMES[key].name}</Text>
            </Pressable>
          ))}
        </View>
      ) : null}
    </View>
  );
}

interface StripProps {
  game: TileGame;
  modes: TileGameMode[];
  /**
   * Position of the selected card, or -1 when modes is empty.
   */
  index: number;
  onChoose: (index: number) => void;
}

/**
 * Selection works both ways: a swipe selects the card it stops at, and a press on a card or dot
 * selects it and scrolls there. ModeSheet keys this component by game, so a tab switch mounts a
 * new strip with its own starting position.
 */
function Strip({ game, modes, index, onChoose }: StripProps) {
  const strip = useRef<ScrollView>(null);
  // Restarted by each scroll event, so it fires only once the strip has been still for REST_MS.
  const restTimer = useRef<ReturnType<typeof setTimeout>>(undefined);
  // Keeps the index of the first render. Later selections must not trigger the starting jump
  // again, so the effect below reads this and has no dependencies.
  const initialIndex = useRef(index);

  useEffect(() => {
    // Start at the mode that the player last chose for this game.
    const scrollTimer = setTimeout(
      () => strip.current?.scrollTo({ x: initialIndex.current * SLOT, animated: false }),
      0,
    );
    // A strip that is removed while still moving must not report an index afterwards, because its
    // game may no longer be the one on show.
    return () => {
      clearTimeout(scrollTimer);
      clearTimeout(restTimer.current);
    };
  }, []);

  // Waits for the strip to stop before selecting. Events come about every 32 ms while it moves,
  // well within the 80 ms wait, so cards that merely pass the middle are not selected.
  const updateIndex = ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
    const { x } = nativeEvent.contentOffset;
    clearTimeout(restTimer.current);
    restTimer.current = setTimeout(() => {
      // Rounds to the nearest card: offset 500 gives 500 / 256 = 1.95, so card 2. The limits
      // absorb bouncing past either end, where -200 rounds to -1 and becomes 0.
      const next = Math.min(modes.length - 1, Math.max(0, Math.round(x / SLOT)));
      // After a press the index is already right when the scroll ends, so nothing is reported
      // twice.
      if (next !== index) onChoose(next);
    }, REST_MS);
  };
  // Selects at once, so the card is highlighted before the animated scroll arrives at it.
  const show = (next: number) => {
    onChoose(next);
    strip.current?.scrollTo({ x: next * SLOT, animated: true });
  };
  return (
    <>
      <View>
        <ScrollView
          ref={strip}
          horizontal
          showsHorizontalScrollIndicator={false}
          snapToInterval={SLOT}
          decelerationRate="fast"
          disableIntervalMomentum
          scrollEventThrottle={32}
          onScroll={updateIndex}
          style={scrollSnapStripStyle}
          contentContainerStyle={styles.strip}
        >
          {modes.map((mode, cardIndex) => (
            <ModeCard
              key={mode.key}
              mode={mode}
              gameName={GAMES[game].name}
              chosen={cardIndex === index}
              onPress={() => show(cardIndex)}
            />
          ))}
        </ScrollView>
        <Grad colors={['#FFFFFF', 'rgba(255,255,255,0)']} deg={90} pointerEvents="none" style={styles.fadeLeft} />
        <Grad colors={['rgba(255,255,255,0)', '#FFFFFF']} deg={90} pointerEvents="none" style={styles.fadeRight} />
      </View>
      <View style={styles.dots}>
        {modes.map((mode, cardIndex) => (
          <Pressable
            key={mode.key}
            accessibilityRole="button"
            accessibilityLabel={mode.title}
            hitSlop={10}
            onPress={() => show(cardIndex)}
            style={[styles.pageDot, cardIndex === index && [styles.pageDotOn, { backgroundColor: mode.color }]]}
          />
        ))}
      </View>
    </>
  );
}

interface ModeCardProps {
  mode: TileGameMode;
  gameName: string;
  /**
   * Controls the halo, the lift, the check mark and whether the artwork is active.
   */
  chosen: boolean;
  onPress: () => void;
}

/**
 * Draws one mode as a radio option. The outer slot keeps its full SLOT width whether or not the
 * card is chosen, so lifting or shrinking a card never shifts the snap positions.
 */
function ModeCard({ mode, gameName, chosen, onPress }: ModeCardProps) {
  // isik is placed inside rgba() before an opacity, so it has to be three comma-separated channel
  // values. color and dark are used as complete colours.
  const { title, tag, desc, extra, prize, color, dark, isik } = mode;
  // Worked out from the tables in the store, so the badge follows them. At zero the badge is left
  // out.
  const seated = useAppStore((state) => modeSeated(state.tables, mode));
  // Must come after the base style where it is applied, since it replaces the grey background that
  // the fact style sets.
  const tinted = { backgroundColor: `rgba(${isik}, 0.12)` };
  return (
    <View style={[styles.slot, scrollSnapCardStyle]}>
      {chosen ? <View style={styles.halo} /> : null}
      <View style={chosen ? styles.lifted : styles.resting}>
        <ScalePress
          accessibilityLabel={`${gameName}, ${title}: ${desc}`}
          accessibilityRole="radio"
          aria-checked={chosen}
          activeScale={0.98}
          onPress={onPress}
          style={[styles.card, !chosen && { borderColor: `rgba(${isik}, 0.3)` }]}
        >
          <Grad colors={[`rgba(${isik}, 0.16)`, `rgba(${isik}, 0.05)`]} style={styles.art}>
            <Glow left={-50} top={-40} width={150} height={120} color={color} opacity={0.2} />
            <Glow left={140} top={40} width={150} height={120} color={color} opacity={0.16} />
            <PulseOval mode={mode} active={chosen} />
            <ModeArt mode={mode} active={chosen} />
            {seated > 0 ? (
              <View style={styles.live}>
                <View style={styles.liveDot} />
                <Text style={styles.liveText}>{countText(seated)} masada</Text>
              </View>
            ) : null}
          </Grad>
          <View style={styles.body}>
            <View style={styles.row}>
              <Text style={styles.cardTitle}>{title}</Text>
              <Text style={[styles.tag, tinted, { color: dark }]}>{tag}</Text>
              <View style={styles.gap} />
              {chosen ? (
                <Grad colors={['#FF8A7A', colors.primary]} deg={135} style={styles.mark}>
                  <IconCheck size={12} />
                </Grad>
              ) : (
                <View style={[styles.mark, styles.markOff]} />
              )}
            </View>
            <FitText minimumFontScale={0.85} style={styles.desc}>
              {desc}
            </FitText>
            <View style={[styles.row, styles.facts]}>
              <View style={styles.fact}>
                <IconPeople size={13} color="#475569" />
                <Text style={styles.factText}>4 kişi</Text>
              </View>
              <Text style={[styles.fact, styles.factText, tinted, { color: dark }]}>{extra}</Text>
              {prize ? (
                <View style={[styles.fact, styles.prize]}>
                  <Image source={COIN_IMAGE} style={styles.smallCoin} />
                  <Text style={[styles.factText, styles.prizeText]}>{prize}</Text>
                </View>
              ) : null}
            </View>
          </View>
        </ScalePress>
      </View>
    </View>
  );
}

/**
 * Shows the range of table fees for the selected mode, with the mode's note at the right edge.
 */
function FeeRow({ mode }: { mode?: TileGameMode }) {
  const stakes = useAppContent((content) => content.stakes);
  // Comes after the hook for the same reason as in ModeSheet: the number of hooks may not depend
  // on whether there is a mode.
  if (!mode) return null;
  return (
    <View style={styles.fee}>
      <Image source={COIN_IMAGE} style={styles.coin} />
      <Text style={styles.feeLabel}>Masa ücreti</Text>
      <Text numberOfLines={1} style={styles.feeRange}>
        {feeRange(mode, stakes)} <Text style={styles.feeLabel}>çip</Text>
      </Text>
      <View style={styles.gap} />
      <Text style={[styles.tag, { color: mode.dark, backgroundColor: `rgba(${mode.isik}, 0.12)` }]}>{mode.note}</Text>
    </View>
  );
}

/**
 * Fixed, so the button keeps its size when the spinner replaces the label. The create button
 * beside it takes the remaining width.
 */
const PLAY_W = 222;

interface PlayButtonProps {
  mode?: TileGameMode;
  busy: boolean;
  onPress: () => void;
}

/**
 * Cannot be pressed without a mode or while a game is starting, but only the missing mode dims it;
 * the busy state keeps full colour and shows a spinner.
 */
function PlayButton({ mode, busy, onPress }: PlayButtonProps) {
  // The moving shine is decoration, so it is dropped when reduced motion applies, and also while
  // busy.
  const reduced = useDecorReduced();
  return (
    <ScalePress
      accessibilityLabel={mode ? `${mode.title} modla oyna` : 'Bu modla oyna'}
      aria-busy={busy}
      disabled={!mode || busy}
      onPress={onPress}
      style={[styles.play, !mode && styles.off]}
    >
      <Grad colors={['#FF7B6B', '#E5493A']} deg={135} style={styles.playFace}>
        {busy ? (
          <ActivityIndicator color="#FFFFFF" />
        ) : (
          <>
            <IconPlay size={15} />
            <Text style={styles.playText}>Bu modla oyna</Text>
          </>
        )}
        {reduced || busy ? null : <Shine />}
      </Grad>
    </ScalePress>
  );
}

/**
 * Base for tag and fact. Hiding the overflow clips the background to the rounded corners where the
 * style sits directly on a text, and as const keeps 'hidden' a literal that the style types
 * accept.
 */
const pill = { paddingHorizontal: 8, paddingVertical: 3, borderRadius: 9, overflow: 'hidden' } as const;

/**
 * Sizes inside Scaled are design units. The sheet view lies outside it, so its width limit and
 * corner radii are set in ModeSheet, multiplied by s. The halo offsets depend on the lift: the
 * chosen card moves up 4, so top -9 and bottom -1 leave an even 5 on both sides. The strip's
 * vertical padding of 14 gives the halo room within the scroll view.
 */
const styles = StyleSheet.create({
  gap: { flex: 1 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  veil: { backgroundColor: 'rgba(11, 22, 48, 0.4)' },
  sheet: {
    alignSelf: 'center',
    width: '100%',
    marginTop: 'auto',
    overflow: 'hidden',
    backgroundColor: '#FFFFFF',
  },
  handle: { alignSelf: 'center', width: 44, height: 5, marginTop: 9, borderRadius: 3, backgroundColor: '#D8DFEA' },
  head: { flexDirection: 'row', alignItems: 'center', gap: 8, marginTop: 10, paddingHorizontal: 18 },
  title: { color: colors.text, fontSize: 21, fontWeight: '900' },
  gameChip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    height: 28,
    paddingLeft: 5,
    paddingRight: 10,
    borderRadius: 14,
    borderWidth: 1,
  },
  gameTile: { width: 15, height: 20 },
  gameName: { fontSize: 12.5, fontWeight: '800' },
  round: {
    width: 36,
    height: 36,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 18,
    backgroundColor: '#EEF2F8',
  },
  hint: { flexDirection: 'row', alignItems: 'center', gap: 6, height: 32, marginTop: 8, paddingHorizontal: 18 },
  hintText: { flex: 1, color: colors.textMuted, fontSize: 12, fontWeight: '600' },
  switcher: { flexDirection: 'row', padding: 3, borderRadius: 16, backgroundColor: '#EEF2F8' },
  tab: { flexDirection: 'row', alignItems: 'center', gap: 5, height: 26, paddingHorizontal: 10, borderRadius: 13 },
  tabOn: {
    backgroundColor: '#FFFFFF',
    shadowColor: '#1B2A4A',
    shadowOffset: { width: 0, height: 1 },
    shadowOpacity: 0.14,
    shadowRadius: 3,
    elevation: 2,
  },
  dot: { width: 7, height: 7, borderRadius: 4 },
  tabText: { color: colors.textMuted, fontSize: 12, fontWeight: '700' },
  tabTextOn: { color: colors.text },
  strip: { paddingHorizontal: STRIP_MARGIN, paddingVertical: 14 },
  fadeLeft: { position: 'absolute', left: 0, top: 0, bottom: 0, width: 26 },
  fadeRight: { position: 'absolute', right: 0, top: 0, bottom: 0, width: 26 },
  slot: { width: SLOT, alignItems: 'center', justifyContent: 'center' },
  halo: {
    position: 'absolute',
    left: 1,
    right: 1,
    top: -9,
    bottom: -1,
    borderRadius: 27,
    backgroundColor: 'rgba(232, 93, 76, 0.14)',
  },
  card: {
    width: MODE_ART_W,
    height: 226,
    overflow: 'hidden',
    borderRadius: 22,
    borderWidth: 2,
    borderColor: colors.primary,
    backgroundColor: '#FFFFFF',
  },
  lifted: { transform: [{ translateY: -4 }] },
  resting: { opacity: 0.9, transform: [{ scale: 0.94 }] },
  art: { height: MODE_ART_H, marginHorizontal: -2, alignItems: 'center' },
  live: {
    position: 'absolute',
    top: 8,
    right: 10,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    height: 22,
    paddingHorizontal: 8,
    borderRadius: 11,
    backgroundColor: 'rgba(255,255,255,0.92)',
  },
  liveDot: { width: 6, height: 6, borderRadius: 3, backgroundColor: '#22C55E' },
  liveText: { color: '#14223F', fontSize: 10.5, fontWeight: '800' },
  body: { gap: 7, paddingHorizontal: 12, paddingTop: 10 },
  cardTitle: { color: colors.text, fontSize: 17, fontWeight: '900' },
  tag: { ...pill, fontSize: 10.5, fontWeight: '800' },
  mark: { width: 22, height: 22, alignItems: 'center', justifyContent: 'center', borderRadius: 11 },
  markOff: { borderWidth: 2, borderColor: '#CBD5E1' },
  desc: { color: '#5B6B84', fontSize: 11.3, lineHeight: 16, fontWeight: '600' },
  facts: { gap: 5 },
  fact: { ...pill, flexDirection: 'row', alignItems: 'center', gap: 4, backgroundColor: '#F1F5F9' },
  factText: { color: '#475569', fontSize: 11, fontWeight: '700' },
  prize: { backgroundColor: '#FFF6DC' },
  prizeText: { color: '#8A5A07' },
  smallCoin: { width: 12, height: 12 },
  dots: { flexDirection: 'row', justifyContent: 'center', gap: 6 },
  pageDot: { width: 7, height: 7, borderRadius: 4, backgroundColor: '#CBD5E1' },
  pageDotOn: { width: 20 },
  fee: { flexDirection: 'row', alignItems: 'center', gap: 6, height: 30, marginTop: 12, paddingHorizontal: 20 },
  coin: { width: 20, height: 20 },
  feeLabel: { color: colors.textMuted, fontSize: 12.5, fontWeight: '600' },
  feeRange: { color: colors.text, fontSize: 14, fontWeight: '900' },
  buttons: { flexDirection: 'row', gap: 10, marginTop: 12, paddingHorizontal: 18, paddingBottom: 4 },
  create: {
    flex: 1,
    height: 56,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    borderRadius: 18,
    borderWidth: 1.5,
    borderColor: colors.border,
    backgroundColor: '#FFFFFF',
  },
  createSign: { width: 26, height: 26, alignItems: 'center', justifyContent: 'center', borderRadius: 9 },
  createText: { color: '#14223F', fontSize: 14, fontWeight: '800' },
  play: { width: PLAY_W, borderRadius: 18 },
  playFace: {
    height: 56,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 9,
    borderRadius: 18,
  },
  playText: { color: '#FFFFFF', fontSize: 16.5, fontWeight: '900' },
  off: { opacity: 0.5 },
});
