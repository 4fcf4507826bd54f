import { memo, useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { type LayoutChangeEvent, StyleSheet, View } from 'react-native';
import { GAME_KEYS, type GameKey, type GameState, gameStateOf, normalizeGameKey, visibleGames } from '../core/catalog';
import { useAppContent } from '../core/content';
import { useAppStore } from '../core/store';
import { isInMatch } from '../core/store/currentGame';
import type { StoreState } from '../core/store/storeTypes';
import { useScreenSize } from '../platform/screenSize';
import type { TileGame } from '../table/joining/okeyModes';
import { ResumePrompt } from '../table/joining/ResumePrompt';
import { blockNewTable, showPlayingNotice } from '../table/joining/seatAttempt';
import { useHasLoadedTables, useOpenTables } from '../table/joining/useOpenTables';
import { AppModal } from '../ui/AppModal';
import { TAB_BAR_H, useAppSafeArea } from '../ui/insets';
import { LoadingSheet, lazyOverlay, type StandInProps } from '../ui/lazyScreen';
import { useGamePillInset } from '../ui/pillInset';
import { useDecorReduced, useSystemReducedMotion } from '../ui/reducedMotion';
import { useRequireAuth } from '../ui/requireAuth';
import { ScreenStatusBar } from '../ui/ScreenStatusBar';
import { useWhileFocused } from '../ui/screenFocus';
import { StageClock } from '../ui/stageClock';
import { DESIGN_W, Grad, Scaled, stageScale } from '../ui/stageKit';
import { colors } from '../ui/theme';
import { useLatest } from '../ui/useLatest';
import { useCarousel } from './carousel';
import { useAfterFirstFrame } from './deferredRender';
import { CarouselDots, CarouselSwipeArea, GameCarousel } from './GameCarousel';
import { GamePanel, PlayRow, TableCards } from './GamePanel';
import type { FeedNavigation } from './HomeFeed';
import { PlayScreen } from './PlayScreen';
import { StageBackdrop } from './StageBackdrop';
import { OnlineStrip, StageHeader, type StageHeaderNavigationProp } from './StageHeader';
import { CAROUSEL_H } from './slideBox';
import { requestStage, takeStageIntent } from './stageIntent';
import { gameStats, stakeMeta, type TableAndPlayerCounts } from './stageLook';
import { useAutoTableListRefresh } from './tableListRefresh';

interface ModeSheetLoadingProps extends StandInProps {
  game: TileGame | null;
  onClose: () => void;
}

const ModeSheetLoading = ({ game, onClose, onRetry }: ModeSheetLoadingProps) =>
  game ? (
    <AppModal onBack={onClose}>
      <LoadingSheet onRetry={onRetry} onBack={onClose} />
    </AppModal>
  ) : null;

export const ModeSheet = lazyOverlay(
  () => import('../table/joining/ModeSheet').then((file) => file.ModeSheet),
  ModeSheetLoading,
);

type StageNavigation = StageHeaderNavigationProp &
  FeedNavigation & {
    navigate(route: 'Game' | 'Lobby' | 'AllGames'): void;
    navigate(route: 'CreateTable' | 'GameIntro' | 'GameHowTo' | 'Masalar', params: { game: GameKey }): void;
  };

/** The first tab: a stage on which the player picks a game, with the feed below it. */
export function StageScreen({ navigation }: { navigation: StageNavigation }) {
  // Leave the stage out of the first render, so that the tabs are ready earlier.
  const isReady = useAfterFirstFrame();
  return <View style={styles.screen}>{isReady ? <FullStage navigation={navigation} /> : <StagePlaceholder />}</View>;
}

function FullStage({ navigation }: { navigation: StageNavigation }) {
  const lite = useDecorReduced();
  const [hidden, setHidden] = useState(false);
  const [height, setHeight] = useState(0);
  useAutoTableListRefresh(!hidden);
  // Memoized, so `PlayScreen` doesn't re-render when the stage scrolls out of view.
  const stage = useMemo(
    () => <StageTopBase navigation={navigation} lite={lite} onStageHeight={setHeight} />,
    [navigation, lite],
  );
  return (
    <>
      {hidden ? null : <ScreenStatusBar barStyle="light-content" />}
      <StageClock hidden={hidden} fps={lite ? 30 : 60}>
        <PlayScreen navigation={navigation} header={stage} headerHeight={height} onHeaderHidden={setHidden} />
      </StageClock>
      <ResumePrompt navigation={navigation} />
    </>
  );
}

/** Placeholder until the stage itself renders. */
function StagePlaceholder() {
  const { s, fit, paddingTop } = useStageFit();
  return (
    <Grad
      colors={GROUND}
      locations={GROUND_LOCATIONS}
      style={[stageCorners(s), { height: s * stageHeight(paddingTop, fit) }]}
    />
  );
}

interface StageTopProps {
  navigation: StageNavigation;
  lite: boolean;
  onStageHeight: (height: number) => void;
}

const EMPTY_STATS: TableAndPlayerCounts = { open: 0, seated: 0 };

const StageTopBase = memo(function StageTopBase({ navigation, lite, onStageHeight }: StageTopProps) {
  const { s, fit, widen, paddingTop } = useStageFit();
  const { games, states } = useStageGames();
  const reduced = useSystemReducedMotion();
  const carousel = useCarousel(games, reduced);
  const game = games[carousel.index] ?? games[0];
  const state = states[game] ?? 'soon';
  const stats = useGameStats(game);
  const meta = stakeMeta(useAppContent((content) => content.stakes[game]));
  const { play, create, sheet } = usePlay(navigation, states);
  useStageIntent(games, carousel.select, play);

  const openTables = useCallback((key: GameKey) => navigation.navigate('Masalar', { game: key }), [navigation]);
  const openAllGames = useCallback(() => navigation.navigate('AllGames'), [navigation]);
  const handlers = useMemo(
    () => ({
      howTo: () => navigation.navigate('GameHowTo', { game }),
      tables: () => openTables(game),
      play: () => play(game),
      create: () => create(game),
    }),
    [navigation, game, openTables, play, create],
  );

  const radius = stageCorners(s);
  return (
    <View style={styles.top}>
      <View
        onLayout={({ nativeEvent }: LayoutChangeEvent) => onStageHeight(Math.round(nativeEvent.layout.height))}
        style={[styles.stage, radius]}
      >
        <Grad colors={GROUND} locations={GROUND_LOCATIONS} style={[StyleSheet.absoluteFill, radius]} />
        <Scaled s={s} estimate={stageHeight(paddingTop, fit)}>
          <View style={[styles.content, { paddingTop }]}>
            <StageBackdrop
              games={games}
              index={carousel.index}
              pos={carousel.pos}
              glides={carousel.glides}
              lite={lite}
              widen={widen}
              bottomRadius={32}
            />
            <StageHeader navigation={navigation} />
            <OnlineStrip navigation={navigation} />
            <CarouselSwipeArea games={games} carousel={carousel} scale={s * fit}>
              <GameCarousel
                games={games}
                states={states}
                carousel={carousel}
                lite={lite}
                still={reduced}
                fit={fit}
                onOpenGame={openTables}
              />
              <CarouselDots games={games} carousel={carousel} />
              <GamePanel
                game={game}
                state={state}
                stats={stats}
                meta={meta}
                onHowTo={handlers.howTo}
                onTables={handlers.tables}
              />
            </CarouselSwipeArea>
            <PlayRow game={game} state={state} onAllGames={openAllGames} onPlay={handlers.play} still={lite} />
          </View>
        </Scaled>
      </View>
      <Scaled s={s} estimate={112} style={styles.cards}>
        <TableCards game={game} state={state} stats={stats} onTables={handlers.tables} onCreate={handlers.create} />
      </Scaled>
      {sheet}
    </View>
  );
});

/** Height of the stage without the carousel and the space above the header. */
const OTHER_PARTS_H = 328;
/** Minimum space between the top of the screen and the header. */
const MIN_SPACE_ABOVE = 28;
/** Minimum space between the status bar and the header. */
const MIN_SPACE_BELOW_BAR = 8;
const MIN_FIT = 0.74;
/**
 * Replaces `MIN_FIT` while the pill that leads back to a table takes up a row. The carousel may be smaller then,
 * because the player has already chosen a game.
 */
const MIN_FIT_WITH_PILL = 0.5;

const stageHeight = (paddingTop: number, fit: number) => paddingTop + OTHER_PARTS_H + CAROUSEL_H * fit;
const stageCorners = (s: number) => ({ borderBottomLeftRadius: 32 * s, borderBottomRightRadius: 32 * s });

/** How much of the free space below the play button the tab bar may cover. */
const MAX_COVERED = 6;

/**
 * Returns the scale and the measurements of the stage. On a short screen the carousel shrinks more than the rest, to
 * keep the play button visible.
 */
function useStageFit() {
  const { width, height } = useScreenSize();
  const { top, bottom } = useAppSafeArea();
  const pill = useGamePillInset();
  const visibleHeight = height - TAB_BAR_H - Math.max(bottom, 8) - pill;
  const minFit = pill ? MIN_FIT_WITH_PILL : MIN_FIT;
  const minHeight = OTHER_PARTS_H + CAROUSEL_H * minFit - MAX_COVERED;
  // If the play button isn't visible even with the smallest carousel, as in a laptop's window, the whole stage shrinks.
  const maxScale = Math.min(
    visibleHeight / (MIN_SPACE_ABOVE + minHeight),
    (visibleHeight - top) / (MIN_SPACE_BELOW_BAR + minHeight),
  );
  const s = stageScale(Math.min(width, DESIGN_W * maxScale));
  const paddingTop = Math.max(MIN_SPACE_ABOVE, top / s + MIN_SPACE_BELOW_BAR);
  const carouselSpace = visibleHeight / s - paddingTop - OTHER_PARTS_H;
  return {
    s,
    paddingTop,
    widen: Math.max(1, width / (DESIGN_W * s)),
    fit: Math.min(1, Math.max(minFit, (carouselSpace + MAX_COVERED) / CAROUSEL_H)),
  };
}

/** Returns the games on the ring, and which of them can be played. */
function useStageGames() {
  const settings = useAppStore((state) => state.appSettings);
  return useMemo(() => {
    const listed = visibleGames(settings);
    const games: readonly GameKey[] = listed.length > 0 ? listed : ['okey101'];
    const states = Object.fromEntries(GAME_KEYS.map((key) => [key, gameStateOf(settings, key)]));
    return { games, states: states as Record<GameKey, GameState> };
  }, [settings]);
}

/**
 * Returns the game's counts, or null until the tables are loaded. The result stays the same object until the counts
 * change. The tables change all the time, and a new object would re-render the cards each time.
 */
function useGameStats(game: GameKey): TableAndPlayerCounts | null {
  const tables = useOpenTables();
  const hasTables = useHasLoadedTables();
  const { open, seated } = useMemo(() => gameStats(tables, game), [tables, game]);
  const stats = useMemo(() => (open || seated ? { open, seated } : EMPTY_STATS), [open, seated]);
  return hasTables ? stats : null;
}

/** Returns the handlers of the play and create buttons, and the sheet where players choose the mode of a tile game. */
function usePlay(navigation: StageNavigation, states: Record<GameKey, GameState>) {
  const requireAuth = useRequireAuth(navigation);
  const [modeSheetGame, setModeSheetGame] = useState<TileGame | null>(null);
  const [wasOpened, setWasOpened] = useState(false);

  const play = useCallback(
    (game: GameKey) => {
      if (states[game] !== 'on') return;
      if (game !== 'okey101' && game !== 'okey') {
        navigation.navigate('GameIntro', { game });
        return;
      }
      const state = useAppStore.getState();
      if (isInMatch(state)) showPlayingNotice();
      else if (state.lobbyTable) navigation.navigate('Lobby');
      else {
        requireAuth(() => {
          setWasOpened(true);
          setModeSheetGame(game);
        });
      }
    },
    [states, requireAuth, navigation],
  );
  const create = useCallback(
    (game: GameKey) => {
      if (states[game] !== 'on') return;
      requireAuth(() => {
        if (!blockNewTable()) navigation.navigate('CreateTable', { game });
      });
    },
    [states, requireAuth, navigation],
  );
  const sheet = wasOpened ? (
    <ModeSheet game={modeSheetGame} onClose={() => setModeSheetGame(null)} navigation={navigation} />
  ) : null;
  return { play, create, sheet };
}

/**
 * When the player returns to the stage, selects the game that another screen has requested, and calls `play` if that
 * was requested, too. Taking a seat at a table or resuming a match counts as a request to select its game.
 */
function useStageIntent(games: readonly GameKey[], select: (index: number) => void, play: (game: GameKey) => void) {
  const latest = useLatest({ games, select, play });
  const isFocused = useRef(false);
  const applyIntent = useCallback(() => {
    const current = latest.current;
    const intent = isFocused.current ? takeStageIntent() : undefined;
    const index = intent ? current.games.indexOf(intent.game) : -1;
    if (!intent || index < 0) return;
    current.select(index);
    if (intent.play) current.play(intent.game);
  }, [latest]);
  useWhileFocused(() => {
    isFocused.current = true;
    // Another screen may have left a request.
    applyIntent();
    return () => {
      isFocused.current = false;
    };
  }, [applyIntent]);
  useEffect(() => {
    let tableId: string | undefined;
    const selectNewGame = ({ game }: Pick<StoreState, 'game'>) => {
      if (game && game.tableId !== tableId) {
        requestStage({ game: normalizeGameKey(game.gameType), play: false });
        // If the player is on this screen now, for example because they have postponed a saved match, select the game
        // at once. If the request stayed pending, it would later undo the player's own selection. On any other screen,
        // this call does nothing, and the request waits until they return.
        applyIntent();
      }
      tableId = game?.tableId;
    };
    // At launch, the app may return the player to a running match before the stage mounts.
    selectNewGame(useAppStore.getState());
    return useAppStore.subscribe(selectNewGame);
  }, [applyIntent]);
}

const GROUND = ['#0A1124', '#0F1830', '#121C33'];
const GROUND_LOCATIONS = [0, 0.55, 1];

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.bg },
  stage: {
    backgroundColor: '#121C33',
    boxShadow: '0 6px 16px rgba(18, 28, 51, 0.25)',
  },
  // Without `overflow: 'hidden'`, slides that glide out to the side would widen the scrollable area in a browser.
  top: { paddingBottom: 10, overflow: 'hidden' },
  content: { paddingHorizontal: 16, paddingBottom: 16 },
  cards: { marginTop: 12 },
});
