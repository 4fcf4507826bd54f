/*
 * Lays out the game table for one seat and builds what goes into it. The window, safe area,
 * keyboard and measured word bar height go into one of two placement functions, which return a
 * style for each part, the canvas side and the kind of tools area. Separately, one hook turns the
 * view into the parts, with the canvas and word bar as functions because their sizes are known
 * only after placement. The table then joins the two by part name. The canvas, the moves and the
 * drawer's toolbar share a single canvas store.
 */
import { memo, type ReactNode, useCallback, useState } from 'react';
import { type LayoutChangeEvent, StyleSheet, useWindowDimensions, View, type ViewStyle } from 'react-native';
import Svg, { Circle, Defs, Pattern, RadialGradient, Rect, Stop } from 'react-native-svg';
import { useGameSession } from '../../core/service/gameSession';
import { AppGradient } from '../../ui/AppGradient';
import { useAppSafeArea } from '../../ui/insets';
import { useKeyboardOverlap } from '../../ui/keyboard';
import { useDecorReduced } from '../../ui/reducedMotion';
import { frameStyle, LAND_TOP_BAR, type TableBox, useTableArea } from '../social/socialLayout';
import { CizCanvas } from './CizCanvas';
import { type CizCanvasStore, useCanvasValue, useCizCanvasStore } from './canvasStore';
import { useCizVoice } from './cizVoice';
import { CizFeed } from './Feed';
import { CizGuessBar, GUESS_BAR_H } from './GuessBar';
import { CANVAS_FRAME_WIDTH, cizLandscapeLayout, MIN_CANVAS_SIDE, type ToolsAreaKind, tableLayout } from './layout';
import { CIZ_TABLE_COLORS } from './look';
import { shortName, usePlayerNameAndPicture, useSeatNameLookup } from './names';
import {
  ChooseCards,
  ChoosingWait,
  DrawerPill,
  GuessedBanner,
  GuessedPill,
  NoLettersChip,
  RevealCard,
} from './Overlays';
import type { CizView } from './rules/view';
import { CizScoreStrip, STRIP_H } from './ScoreStrip';
import type { CizTool } from './strokes';
import { CizToolbar, CizToolbarLocked, TOOLBAR_DRAW_H, TOOLBAR_LOCKED_H } from './Toolbar';
import { useCizMoves } from './useCizMoves';
import { CizWordBar, useWordReadOut } from './WordBar';

/**
 * Serves both as the column's real gap and in the height sums below, so the sums stay right only
 * while both use this value.
 */
const GAP = 8;
const SIDE_PADDING = 12;
/** Height of the word bar until it is measured */
const INITIAL_INFO_H = 56;
const PORTRAIT_TOP_BAR = 60;
/**
 * Feed height reserved in portrait. With the drawer's tools showing on a low table, the smaller
 * minimum below replaces it.
 */
const MIN_FEED_H = 96;
/**
 * On a portrait table with less height than this, the drawer's canvas may take the space of the second line of guesses.
 */
const LOW_TABLE_H = 540;
const LOW_TABLE_MIN_FEED_H = 76;
/**
 * Below this the feed is left out while the player types. It is also the feed's `minHeight` in the
 * portrait column.
 */
const MIN_VISIBLE_FEED_H = 48;
/** Height of the smallest framed canvas and the guess bar, each with the gap below it */
const MIN_TYPING_H = MIN_CANVAS_SIDE + 2 * CANVAS_FRAME_WIDTH + GAP + GUESS_BAR_H + GAP;
const LANDSCAPE_MIN_FEED_H = 72;

/**
 * The order is the render order, and so the order from top to bottom in portrait. The `Part` type
 * comes from this list, so a part added here must also get content and a place in both layouts.
 */
const PARTS = ['word', 'canvas', 'tools', 'strip', 'feed', 'guess'] as const;
type Part = (typeof PARTS)[number];
/** The style of each part. A part without one is hidden, because it doesn't fit or isn't needed now. */
type Places = Record<Part, ViewStyle | false | null>;

/** The table as one seat sees it: a single column in portrait, the canvas beside everything else in landscape. */
export function CizTable({ view }: { view: CizView }) {
  const window = useWindowDimensions();
  const insets = useAppSafeArea();
  // A square window counts as portrait.
  const landscape = window.width > window.height;
  const keyboard = useKeyboardOverlap();
  const barH = landscape ? LAND_TOP_BAR : PORTRAIT_TOP_BAR;
  const area = useTableArea(keyboard, { w: window.width, h: window.height - insets.top - barH });
  const [infoH, setInfoH] = useState(INITIAL_INFO_H);
  const measureInfo = useCallback(({ nativeEvent }: LayoutChangeEvent) => {
    // Rounding keeps fractions of a point from changing the state and laying the table out again.
    // A height of zero is ignored, so the last real measurement stays in use.
    const height = Math.round(nativeEvent.layout.height);
    if (height > 0) setInfoH(height);
  }, []);

  const { phase, isDrawer, players, me } = view;
  // Opening the keyboard takes the tools away even from the drawer, so the placement functions
  // never see `typing` and `hasTools` true together.
  const hasTools = isDrawer && (phase === 'choose' || phase === 'draw') && !players[me]?.left && !keyboard.open;
  const parts = useParts(view);
  const choosing = hasTools && phase === 'choose';
  const space = { width: window.width, area, insets, infoH, hasTools, choosing, typing: keyboard.open };
  const { places, side, wordW, toolsKind } = landscape ? landscapePlaces(space) : portraitPlaces(space);

  // Elements are created for all parts, but a part without a place is not mounted. The locked
  // toolbar stands in for every kind other than `draw`, and is not shown if the tools have no
  // place.
  const content: Record<Part, ReactNode> = {
    word: <View onLayout={measureInfo}>{parts.word(wordW)}</View>,
    canvas: parts.canvas(side),
    tools: toolsKind === 'draw' ? parts.tools : <CizToolbarLocked />,
    strip: parts.strip,
    feed: parts.feed,
    guess: parts.guess,
  };
  // The keyboard's overlap replaces the bottom inset instead of adding to it. With an inset of 34
  // the padding is 42, and with a keyboard overlapping by 300 it is 308. Only portrait applies it,
  // since landscape passes the insets to its own layout.
  const bottomPadding = (keyboard.open ? keyboard.overlap : insets.bottom) + GAP;

  return (
    <View ref={keyboard.ref} collapsable={false} onLayout={area.onLayout} style={styles.fill}>
      {/* Both orientations render the same parts, so turning the phone keeps an unfinished line or guess. */}
      <View style={landscape ? styles.fill : [styles.column, { paddingBottom: bottomPadding }]}>
        {PARTS.map((part) => {
          // Dropping a place unmounts the part and loses its local state. The key keeps the other
          // parts mounted when a neighbour comes or goes.
          const position = places[part];
          return position ? (
            <View key={part} style={position}>
              {content[part]}
            </View>
          ) : null;
        })}
      </View>
    </View>
  );
}

interface TableSpace {
  /** Width of the window */
  width: number;
  /**
   * Landscape reads both values. Portrait reads only `visibleH` and takes its width from the
   * window.
   */
  area: Pick<ReturnType<typeof useTableArea>, 'w' | 'visibleH'>;
  insets: { left: number; right: number; bottom: number };
  /**
   * Height of the word bar without any gap. The portrait layout adds the gap itself.
   */
  infoH: number;
  /** The player is drawing or picking a word, and the keyboard is closed. */
  hasTools: boolean;
  /**
   * Can be true only together with `hasTools`. Only portrait uses it.
   */
  choosing: boolean;
  typing: boolean;
}

interface Arrangement {
  places: Places;
  /** Side length of the canvas */
  side: number;
  wordW: number;
  /**
   * In portrait, an empty value hides the tools row.
   */
  toolsKind: ToolsAreaKind;
}

/**
 * Leaves the arithmetic to `cizLandscapeLayout` and turns the resulting boxes into styles. A
 * drawing toolbar height of 0 tells it that this player has no tools now.
 */
function landscapePlaces({ area, insets, infoH, hasTools, typing }: TableSpace): Arrangement {
  const { side, toolsKind, col, info, canvas, tools, strip, feed, guess } = cizLandscapeLayout({
    width: area.w,
    height: area.visibleH,
    insets,
    infoH,
    guessH: GUESS_BAR_H,
    drawH: hasTools ? TOOLBAR_DRAW_H : 0,
    lockedH: TOOLBAR_LOCKED_H,
    stripH: STRIP_H,
    feedMin: LANDSCAPE_MIN_FEED_H,
    typing,
  });
  // A `null` box passes through unchanged, which hides that part.
  const styleOf = (box: TableBox | null) => box && frameStyle(box);
  const places = {
    word: styleOf(info),
    canvas: styleOf(canvas),
    tools: styleOf(tools),
    strip: styleOf(strip),
    feed: styleOf(feed),
    guess: styleOf(guess),
  };
  return { places, side, wordW: col.w, toolsKind };
}

/**
 * Decides which rows fit, then asks `tableLayout` for the canvas side. Each row height passed on
 * includes one gap, matching the gaps of the column.
 */
function portraitPlaces({ width, area, insets, infoH, hasTools, choosing, typing }: TableSpace): Arrangement {
  // On a small phone with its keyboard open, the canvas and the guess bar take priority over the word and the guesses.
  const spare = area.visibleH - MIN_TYPING_H - infoH - GAP;
  // While typing, the word returns first and the feed second. A `spare` of -1 shows neither, 20
  // shows the word alone, and 56 (48 plus the gap of 8) shows both.
  const showWord = !typing || spare >= 0;
  const showFeed = !typing || spare >= MIN_VISIBLE_FEED_H + GAP;
  // For example, a drawer with 560 visible and a bottom inset of 34 has 526, which is under 540,
  // so the feed reserves 76 instead of 96.
  const feedMin = hasTools && area.visibleH - insets.bottom < LOW_TABLE_H ? LOW_TABLE_MIN_FEED_H : MIN_FEED_H;
  // Hidden rows must not reserve their full height, or the canvas would stay smaller than needed.
  // The word then counts as 0, and the feed as only the canvas frame and a gap. `inputH` covers
  // the guess bar, the gap above it and the bottom padding, without the inset while typing.
  const { side, showStrip, toolsKind } = tableLayout({
    width,
    avail: area.visibleH,
    infoH: showWord ? infoH + GAP : 0,
    toolsH: TOOLBAR_DRAW_H + GAP,
    lockedH: TOOLBAR_LOCKED_H + GAP,
    stripH: STRIP_H + GAP,
    inputH: GUESS_BAR_H + GAP + (typing ? 0 : insets.bottom) + GAP,
    feedMin: showFeed ? feedMin : 2 * CANVAS_FRAME_WIDTH + GAP,
    drawer: hasTools,
    choosing,
    compact: typing,
  });
  // The feed is the one row that stretches, so it takes whatever height the others leave.
  const places = {
    word: showWord && styles.row,
    canvas: styles.middle,
    tools: toolsKind && styles.row,
    strip: showStrip && styles.row,
    feed: showFeed && styles.feed,
    guess: styles.row,
  };
  // The word bar spans the column inside its side padding, so a window 390 wide gives 366.
  return { places, side, wordW: width - 2 * SIDE_PADDING, toolsKind };
}

/**
 * Canvas sides from 200 up to but not including 250 get the small pills, and larger ones the full
 * pills.
 */
const MIN_SIZE_WITH_PILLS = 200;
const SMALL_SIZE = 250;
const INITIAL_TOOL: CizTool = { c: 0, w: 1, e: false };

/** Returns the parts of the table, which both layouts arrange. */
function useParts(view: CizView) {
  const { phase, isDrawer, players, me, drawer, drawNo } = view;
  // This one store goes to the moves, the canvas and the toolbar, so they all work on the same
  // strokes.
  const store = useCizCanvasStore(view);
  // Kept here rather than in the toolbar, because the canvas needs it too and the choice must
  // survive the toolbar being replaced while the keyboard is open.
  const [tool, setTool] = useState(INITIAL_TOOL);
  const nameOf = useSeatNameLookup(view);
  // Falls back to the view's id while the session has none.
  const tableId = useGameSession((session) => session.tableId) || view.tableId;
  const voice = useCizVoice(tableId);
  const { legal, pick, hint, hintBusy, write, notice, mode, drawing, found } = useCizMoves(view, store);
  const drawerName = nameOf(drawer);
  useWordReadOut(view, drawerName);
  // At most three names, used by both the waiting card and the feed.
  const upcoming = view.upcoming.slice(0, 3).map((seat) => shortName(nameOf(seat)));

  // Chooses what covers the canvas in each phase. Phases other than reveal, draw and choose show
  // nothing.
  const overlay = (size: number) => {
    if (phase === 'reveal') return <RevealCard view={view} nameOf={nameOf} size={size} />;
    // On such a small canvas, the pills would cover the drawing.
    if (phase === 'draw')
      return size < MIN_SIZE_WITH_PILLS ? null : (
        <WhileDrawing view={view} name={drawerName} small={size < SMALL_SIZE} />
      );
    if (phase !== 'choose') return null;
    // A drawer whose view carries no choices also gets the waiting card, so the cards below always
    // have words to show.
    if (!isDrawer || !view.choices) return <ChoosingWait name={drawerName} upcoming={upcoming} />;
    // The key starts the cards afresh for each drawing, so no state from an earlier choice carries
    // over.
    return <ChooseCards key={drawNo} words={view.choices} size={size} onPick={pick} />;
  };

  return {
    word: (width: number) => (
      <CizWordBar
        view={view}
        width={width}
        drawerName={drawerName}
        canHint={legal.hint}
        hintBusy={hintBusy}
        onHint={hint}
      />
    ),
    // The pen mark is for watchers only, during the draw phase. The overlay comes before the
    // banner, so the banner lies on top of it.
    canvas: (size: number) => (
      <View style={styles.frame}>
        <CizCanvas
          store={store}
          size={size}
          canDraw={legal.stroke}
          tool={tool}
          timeOk={drawing.timeOk}
          onPiece={drawing.onPiece}
          showPen={!isDrawer && phase === 'draw'}
          penLabel={shortName(drawerName)}
        >
          {overlay(size)}
          {found ? <GuessedBanner key={found.drawNo} points={found.points} high={phase === 'reveal'} /> : null}
        </CizCanvas>
      </View>
    ),
    tools: (
      <DrawerTools
        store={store}
        tool={tool}
        onTool={setTool}
        active={phase === 'draw' && legal.write}
        onUndo={drawing.undo}
        onClear={drawing.clear}
      />
    ),
    strip: <CizScoreStrip players={players} me={me} voiceOn={voice.voiceOn} micOn={voice.state === 'on'} />,
    feed: (
      <CizFeed
        chat={view.chat}
        players={players}
        me={me}
        upcoming={upcoming}
        emptyText={phase === 'draw' ? 'Tahminler burada görünür' : 'Yeni çizim başlıyor'}
      />
    ),
    // The key gives each drawing a new bar, because a half-typed guess is useless in the next drawing.
    guess: (
      <CizGuessBar key={drawNo} mode={mode} voice={voice.state} onMic={voice.press} onSend={write} notice={notice} />
    ),
  };
}

/**
 * With seats 1, 3 and 4 in `guessed` and seat 3 gone, the count is 2. Leaving seat 3 in could push
 * the count above the total, which excludes players who left.
 */
function WhileDrawing({ view, name, small }: { view: CizView; name: string; small: boolean }) {
  const { players, drawer, isDrawer, guessed, guessers } = view;
  const face = usePlayerNameAndPicture(players[drawer]);
  // `guessed` may include players who have left, but `guessers` doesn't count them.
  const count = guessed.filter((seat) => !players[seat]?.left).length;
  return (
    <>
      <View style={styles.pills}>
        <DrawerPill name={name} avatarUrl={face.uri} gender={face.gender} mine={isDrawer} small={small} />
        <GuessedPill count={count} total={guessers} />
      </View>
      {isDrawer ? <NoLettersChip /> : null}
    </>
  );
}

interface DrawerToolsProps {
  store: CizCanvasStore;
  tool: CizTool;
  onTool: (tool: CizTool) => void;
  /** The player may change the drawing now. */
  active: boolean;
  onUndo: () => void;
  onClear: () => void;
}

/**
 * Reduces the total to a yes or no, so the value changes only when the canvas goes between empty
 * and drawn on.
 */
const isDrawnOn = (store: CizCanvasStore) => store.total() > 0;

/**
 * Reads the store in a component of its own, so a change there renders the toolbar again without
 * the whole table.
 */
function DrawerTools({ store, active, ...tools }: DrawerToolsProps) {
  // The hook must stay on the left of `&&`. On the right it would be skipped while `active` is
  // false, and React needs the same hooks on each render.
  const canTakeBack = useCanvasValue(store, isDrawnOn) && active;
  return <CizToolbar {...tools} canUndo={canTakeBack} canClear={canTakeBack} />;
}

/** A light background. Unless decoration is off, it has a faint teal glow and small dots. */
export const BackdropView = memo(function BackdropView() {
  const reduced = useDecorReduced();
  // The later rectangle paints over the earlier one, so the dots lie on the glow. With reduced
  // decoration the gradient alone remains.
  return (
    <AppGradient
      colors={[CIZ_TABLE_COLORS.ground, '#D5F5F0', CIZ_TABLE_COLORS.ground]}
      locations={[0, 0.1, 1]}
      style={styles.backdrop}
    >
      {reduced ? null : (
        <Svg width="100%" height="100%">
          <Defs>
            <RadialGradient id="ciz-glow" cx="50%" cy="34%" rx="75%" ry="36%" fx="50%" fy="34%">
              <Stop offset="0" stopColor="#5EEAD4" stopOpacity={0.32} />
              <Stop offset="1" stopColor="#5EEAD4" stopOpacity={0} />
            </RadialGradient>
            <Pattern id="ciz-paper" width={18} height={18} patternUnits="userSpaceOnUse">
              <Circle cx={9} cy={9} r={1} fill={CIZ_TABLE_COLORS.teal} fillOpacity={0.12} />
            </Pattern>
          </Defs>
          <Rect width="100%" height="100%" fill="url(#ciz-glow)" />
          <Rect width="100%" height="100%" fill="url(#ciz-paper)" />
        </Svg>
      )}
    </AppGradient>
  );
});

/**
 * The frame's padding surrounds the canvas on both sides, which is why the height sums count
 * `CANVAS_FRAME_WIDTH` twice. The pills ignore touches, so a line can be drawn beneath them.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  column: { flex: 1, gap: GAP, paddingHorizontal: SIDE_PADDING },
  frame: {
    alignSelf: 'center',
    padding: CANVAS_FRAME_WIDTH,
    borderRadius: 26,
    backgroundColor: '#99F6E4',
    boxShadow: '0 6px 18px rgba(15,118,110,0.18)',
  },
  // On a small canvas, a long name shrinks to leave space for the count.
  pills: {
    position: 'absolute',
    top: 10,
    left: 10,
    right: 10,
    flexDirection: 'row',
    justifyContent: 'space-between',
    gap: 6,
    pointerEvents: 'none',
  },
  row: { alignSelf: 'stretch' },
  middle: { alignSelf: 'center' },
  feed: { flex: 1, minHeight: MIN_VISIBLE_FEED_H },
  backdrop: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
});
