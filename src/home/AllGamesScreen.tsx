/*
 * Shows the catalogue of games, narrows it by category and search text, and sends a tapped game on
 * to its introduction or back to the stage. Settings and open tables come from shared hooks, and
 * `useGames` turns them into the visible games with a state and live counts for each. The screen
 * itself holds only the chosen tab and the query. The header and the tab counts use the full
 * visible list, while the two grids use the filtered one, split into table and voice games. Taps
 * on the cards and on the featured game run through the one handler from `useOpenGame`.
 */
import { type ReactNode, useCallback, useMemo, useState } from 'react';
import { ScrollView, StyleSheet, TextInput, View } from 'react-native';
import { GAMES, type GameKey, type GameState, gameStateOf, isNewGame, visibleGames } from '../core/catalog';
import { useAppContent } from '../core/content';
import { useAppStore } from '../core/store';
import { foldSearch } from '../core/turkish';
import { useHasLoadedTables, useOpenTables } from '../table/joining/useOpenTables';
import { toggleButtonProps } from '../ui/aria';
import { Text } from '../ui/boxedText';
import { column } from '../ui/column';
import { FitText } from '../ui/FitText';
import { formatChips } from '../ui/format';
import { useAppSafeArea } from '../ui/insets';
import { FormScroll } from '../ui/keyboard';
import { useBottomInset } from '../ui/pillInset';
import { useDecorReduced } from '../ui/reducedMotion';
import { StageClock } from '../ui/stageClock';
import { countText, Glow, Grad, IconChevron, IconMic } from '../ui/stageKit';
import { colors } from '../ui/theme';
import { BadgeShine, ChipPill, Featured, GameCard, Ring, SearchIcon } from './CatalogCards';
import { CATALOG_TABS, type CategoryTab, countGamesInCategoryTab, findGames } from './catalogSearch';
import { StageButton } from './StageButton';
import { requestStage } from './stageIntent';
import { gameStats, stakeMeta, type TableAndPlayerCounts } from './stageLook';

/**
 * Names just the parts of the navigator that this screen uses. The two overloads of `navigate`
 * make the compiler demand a game for the introduction and refuse parameters for the other routes.
 */
interface AllGamesScreenProps {
  navigation: {
    /**
     * Handed to the back button as a bare function, so it has to work without `navigation` as its
     * `this`.
     */
    goBack(): void;
    navigate(route: 'Shop' | 'Support'): void;
    navigate(route: 'GameIntro', params: { game: GameKey }): void;
  };
}

/** Lists all games that the service hasn't switched off, with a search and categories. */
export function AllGamesScreen({ navigation }: AllGamesScreenProps) {
  const { top } = useAppSafeArea();
  const bottomInset = useBottomInset();
  // Besides halving the clock's frame rate, this flag goes to the cards and the featured game, and
  // it removes the shine from the badge in the voice heading.
  const lite = useDecorReduced();
  // `games` is the unfiltered list. Use it for totals and `listed` for what the player has
  // narrowed down.
  const { games, states, stats } = useGames();
  const [tab, setTab] = useState<CategoryTab>('tum');
  const [query, setQuery] = useState('');
  const openGame = useOpenGame(navigation, states);

  const listed = findGames(games, tab, query);
  // The two filters are exact opposites, so each listed game lands in one section, and the "not
  // found" text appears exactly when both sections are gone.
  const tableGames = listed.filter((game) => !GAMES[game].voice);
  const voiceGames = listed.filter((game) => GAMES[game].voice);
  // The query is folded before the test, so text that folds to nothing counts as no search.
  const isUnfiltered = tab === 'tum' && !foldSearch(query);
  // Takes the first visible game that is both new and open, and only while nothing narrows the
  // list. The value is false when a filter is active and undefined when no game qualifies; the
  // ternary below treats both as nothing to show. The featured game is not removed from `listed`,
  // so it can appear in its grid as well.
  const featured = isUnfiltered && games.find((game) => isNewGame(game) && states[game] === 'on');
  // A plain function that returns an element, not a component. If it were used as a component,
  // React would see a new type on each render and mount the cards afresh with each typed letter.
  const renderGrid = (shown: GameKey[], more?: ReactNode) => (
    <Grid games={shown} states={states} stats={stats} lite={lite} onOpen={openGame} more={more} />
  );

  // The suggestion card is passed to the voice grid, so it disappears with that section, for
  // example when a search matches only table games.
  return (
    <StageClock fps={lite ? 30 : 60}>
      <View style={styles.screen}>
        <View style={column}>
          <Glow left={-40} top={-120} width={470} height={300} color={colors.primary} opacity={0.13} />
          <Glow left={200} top={-10} width={300} height={240} color="#7C3AED" opacity={0.08} />
        </View>
        <FormScroll
          showsVerticalScrollIndicator={false}
          contentContainerStyle={[styles.content, { paddingTop: top + 12, paddingBottom: bottomInset + 28 }]}
        >
          <Head navigation={navigation} games={games} stats={stats} />
          <View style={styles.search}>
            <SearchIcon />
            <TextInput
              accessibilityLabel="Oyun ara"
              placeholder="Oyun ara: okey, pişti, tavla…"
              placeholderTextColor={colors.textLight}
              value={query}
              onChangeText={setQuery}
              returnKeyType="search"
              autoCorrect={false}
              style={styles.field}
            />
          </View>
          <Tabs games={games} value={tab} onChange={setTab} />
          {featured ? <Featured game={featured} lite={lite} onPress={openGame} /> : null}
          {tableGames.length > 0 ? (
            <>
              <View style={styles.sectionHead}>
                <Text accessibilityRole="header" style={styles.sectionTitle}>
                  Masa oyunları
                </Text>
                <Text style={styles.muted}>{`${tableGames.length} oyun`}</Text>
              </View>
              {renderGrid(tableGames)}
            </>
          ) : null}
          {voiceGames.length > 0 ? (
            <>
              <VoiceHead lite={lite} />
              {renderGrid(voiceGames, <Suggestion onPress={() => navigation.navigate('Support')} />)}
            </>
          ) : null}
          {listed.length === 0 ? (
            <View style={styles.empty}>
              <Text style={styles.sectionTitle}>Oyun bulunamadı</Text>
              <Text style={styles.muted}>Başka bir ad dene ya da "Tümü"ne dön.</Text>
            </View>
          ) : null}
        </FormScroll>
      </View>
    </StageClock>
  );
}

/**
 * The type promises a value for every key, but the objects built in `useGames` hold just the
 * visible games. Look up only keys that come from `games`; for a hidden game the result would be
 * undefined without a compiler error.
 */
type PerGame<Value> = Record<GameKey, Value>;
/** Null until the tables are loaded. */
type Stats = TableAndPlayerCounts | null;

/**
 * Joins settings and tables in two separate steps, because they change independently. New table
 * data rebuilds only `stats`, while `games` and `states` keep their identity until the settings
 * change.
 */
function useGames() {
  const settings = useAppStore((state) => state.appSettings);
  const tables = useOpenTables();
  const hasTables = useHasLoadedTables();
  // `states` is a dependency of the callback in `useOpenGame`, so a fresh object on each render
  // would also give the cards a new `onPress` each time.
  const { games, states } = useMemo(() => {
    const visible = visibleGames(settings);
    const entries = visible.map((game) => [game, gameStateOf(settings, game)]);
    return { games: visible, states: Object.fromEntries(entries) as PerGame<GameState> };
  }, [settings]);
  // Null means that nothing is known yet, which differs from a loaded game with nobody seated.
  // Without the `hasTables` check, the time before loading would be reported as counts taken from
  // whatever `tables` holds then.
  const stats = useMemo(
    () => Object.fromEntries(games.map((game) => [game, hasTables ? gameStats(tables, game) : null])) as PerGame<Stats>,
    [games, tables, hasTables],
  );
  return { games, states, stats };
}

/**
 * Returns the handler for a tap on a game. If the game is new and open, the handler shows the game's introduction.
 * Otherwise it goes back to the stage and selects the game there. If that game is open, the stage also acts as if the
 * player had tapped the play button.
 */
function useOpenGame(navigation: AllGamesScreenProps['navigation'], states: PerGame<GameState>) {
  return useCallback(
    (game: GameKey) => {
      // Any state other than 'on' gives false. A new game that isn't open therefore skips the
      // introduction and is only selected on the stage, with `play` false.
      const play = states[game] === 'on';
      if (play && isNewGame(game)) navigation.navigate('GameIntro', { game });
      else {
        // The request is made before going back, so that it is already in place when the stage
        // shows again.
        requestStage({ game, play });
        navigation.goBack();
      }
    },
    [states, navigation],
  );
}

interface HeadProps {
  navigation: AllGamesScreenProps['navigation'];
  games: readonly GameKey[];
  stats: PerGame<Stats>;
}

function Head({ navigation, games, stats }: HeadProps) {
  // Games without loaded stats add 0. Before loading, the sum is thus 0 and the header shows only
  // the number of games, the same as when nobody is seated. The total covers the visible games,
  // whatever the tab or search.
  const seated = games.reduce((sum, game) => sum + (stats[game]?.seated ?? 0), 0);
  // The format changes at ten thousand: 9,999 goes through `countText`, 10,000 through
  // `formatChips`.
  const people = seated >= 10_000 ? formatChips(seated) : countText(seated);
  return (
    <View style={styles.head}>
      <StageButton accessibilityLabel="Geri" hitSlop={6} onPress={navigation.goBack} style={styles.back}>
        <IconChevron dir="left" color={colors.primaryDark} />
      </StageButton>
      <View style={styles.flexible}>
        <FitText accessibilityRole="header" minimumFontScale={0.8} style={styles.title}>
          Tüm Oyunlar
        </FitText>
        <View style={styles.live}>
          <View style={styles.liveDot} />
          <FitText minimumFontScale={0.8} style={styles.liveText}>
            {seated > 0 ? `${games.length} oyun · ${people} kişi masada` : `${games.length} oyun`}
          </FitText>
        </View>
      </View>
      <ChipPill onPress={() => navigation.navigate('Shop')} />
    </View>
  );
}

/**
 * Shared by the selected tab and the badge in the voice heading, so a change recolours both.
 */
const ACCENT_COLORS = [colors.primary, '#F2874A'];

interface TabsProps {
  games: readonly GameKey[];
  value: CategoryTab;
  onChange: (tab: CategoryTab) => void;
}

/**
 * The parent owns the selection; this row only reports taps through `onChange`.
 * `keyboardShouldPersistTaps` lets a tap on a tab count at once while the search keyboard is open,
 * instead of being spent on closing it.
 */
const Tabs = ({ games, value, onChange }: TabsProps) => (
  <ScrollView
    horizontal
    keyboardShouldPersistTaps="handled"
    showsHorizontalScrollIndicator={false}
    style={styles.tabs}
    contentContainerStyle={styles.inTabs}
  >
    {CATALOG_TABS.map(({ key, label }) => {
      // Counted over the full visible list, so the numbers stay the same while the player types.
      const count = countGamesInCategoryTab(games, key);
      // A category without games is left out, but 'tum' stays even at 0, as it is the way back to
      // the whole list.
      if (count === 0 && key !== 'tum') return null;
      // Selection changes colours at several levels: the gradient behind the content, the icon,
      // the label and the count. The gradient is the first child so that the others paint over it.
      const selected = key === value;
      return (
        <StageButton
          key={key}
          accessibilityLabel={`${label}, ${count} oyun`}
          {...toggleButtonProps(selected)}
          onPress={() => onChange(key)}
          style={[styles.tab, selected && styles.selected]}
        >
          {selected ? <Grad colors={ACCENT_COLORS} deg={90} style={StyleSheet.absoluteFill} /> : null}
          {key === 'sesli' ? (
            // Without the wrapper, a browser draws the icon below the gradient.
            <View>
              <IconMic size={13} color={selected ? '#FFFFFF' : '#4338CA'} />
            </View>
          ) : null}
          <Text style={[styles.tabText, selected && styles.onAccent]}>{label}</Text>
          <View style={[styles.count, selected && styles.countSelected]}>
            <Text style={[styles.countText, selected && styles.onAccent]}>{count}</Text>
          </View>
        </StageButton>
      );
    })}
  </ScrollView>
);

interface GridProps {
  games: GameKey[];
  states: PerGame<GameState>;
  /**
   * A null entry is allowed here and reaches the card as it is, so the card has to cope with
   * counts that aren't loaded.
   */
  stats: PerGame<Stats>;
  lite: boolean;
  /**
   * The cards receive this function itself, not a wrapper for each game, so its identity stays the
   * same between renders as long as the parent's does.
   */
  onOpen: (game: GameKey) => void;
  /** Shown after the last card. */
  more?: ReactNode;
}

/**
 * Cells are keyed by game rather than by position, so a card that survives a change of filter
 * keeps its state, although its `index` may change. `more` gets a cell of the same width: after
 * three games it fills the free place in the second row.
 */
function Grid({ games, states, stats, lite, onOpen, more }: GridProps) {
  const stakes = useAppContent((content) => content.stakes);
  return (
    <View style={styles.grid}>
      {games.map((game, index) => (
        <View key={game} style={styles.cell}>
          <GameCard
            game={game}
            state={states[game]}
            stats={stats[game]}
            meta={stakeMeta(stakes[game])}
            lite={lite}
            index={index}
            onPress={onOpen}
          />
        </View>
      ))}
      {more ? <View style={styles.cell}>{more}</View> : null}
    </View>
  );
}

/**
 * The three colours pair up with the three `locations` in VoiceHead, so adding or removing one
 * means adjusting both lists.
 */
const VOICE_COLORS = ['#0D9488', '#4338CA', '#9F1239'];

/**
 * Only the badge's shine depends on `lite`; the ring around the microphone is drawn either way.
 * Ring, box and disc share the size 32 and have to change together.
 */
const VoiceHead = ({ lite }: { lite: boolean }) => (
  <View style={styles.voiceHead}>
    <View style={styles.voiceIcon}>
      <Ring size={32} color="rgba(165, 180, 252, 0.7)" period={2200} />
      <Grad colors={VOICE_COLORS} locations={[0, 0.55, 1]} deg={135} style={styles.voiceDisc}>
        <IconMic size={16} />
      </Grad>
    </View>
    <View style={styles.flexible}>
      <View style={styles.voiceTitle}>
        <Text accessibilityRole="header" style={styles.sectionTitle}>
          Sesli oyunlar
        </Text>
        <Grad colors={ACCENT_COLORS} deg={90} style={styles.fresh}>
          <Text style={styles.freshText}>YENİ</Text>
          {lite ? null : <BadgeShine delay={400} period={3000} />}
        </Grad>
      </View>
      <Text numberOfLines={1} style={styles.muted}>
        Mikrofonunu aç, masada konuşarak oyna
      </Text>
    </View>
  </View>
);

/**
 * Holds no navigation of its own: the screen passes in the jump to 'Support'. The ring, its box
 * and the disc are all 48 wide.
 */
const Suggestion = ({ onPress }: { onPress: () => void }) => (
  <View style={styles.suggestion}>
    <View style={styles.suggestionIcon}>
      <Ring size={48} color="rgba(165, 180, 252, 0.6)" period={2600} />
      <View style={styles.suggestionDisc}>
        <IconMic size={20} color="#4338CA" />
      </View>
    </View>
    <Text style={styles.suggestionTitle}>Daha fazlası yakında</Text>
    <Text style={styles.suggestionText}>Hangi sesli oyunu istersin?</Text>
    <StageButton onPress={onPress} hitSlop={6} style={styles.suggest}>
      <Text style={styles.suggestText}>Öneri gönder</Text>
    </StageButton>
  </View>
);

/**
 * Some values depend on each other. The margin of -16 on `tabs` cancels the padding of `content`,
 * so the row scrolls to the edges, while the 16 in `inTabs` lines the first tab up with the rest.
 * Two cells take 2 * 48.2% = 96.4% of a row, and `space-between` turns the remaining 3.6% into the
 * gap; a third cell would not fit and wraps. The text field is 44 high because the search box of
 * 46 has a border of 1 above and below.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, overflow: 'hidden', backgroundColor: colors.bg },
  flexible: { flex: 1 },
  content: { ...column, paddingHorizontal: 16 },
  head: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  back: {
    width: 42,
    height: 42,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 21,
    backgroundColor: '#FFFFFF',
    boxShadow: '0 3px 10px rgba(27, 42, 74, 0.1)',
  },
  title: { color: colors.text, fontSize: 20, fontWeight: '900' },
  live: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  liveDot: { width: 7, height: 7, borderRadius: 4, backgroundColor: '#22A565' },
  liveText: { flexShrink: 1, color: colors.textMuted, fontSize: 12, fontWeight: '600' },
  search: {
    height: 46,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    marginTop: 14,
    paddingHorizontal: 14,
    borderRadius: 16,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: '#FFFFFF',
  },
  field: { flex: 1, height: 44, padding: 0, color: colors.text, fontSize: 15 },
  tabs: { flexGrow: 0, marginTop: 12, marginHorizontal: -16 },
  inTabs: { gap: 8, paddingHorizontal: 16 },
  tab: {
    height: 40,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingLeft: 14,
    paddingRight: 8,
    overflow: 'hidden',
    borderRadius: 20,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: '#FFFFFF',
  },
  selected: { borderColor: colors.primary },
  tabText: { color: '#334155', fontSize: 13, fontWeight: '700' },
  onAccent: { color: '#FFFFFF' },
  count: {
    minWidth: 22,
    height: 22,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 11,
    backgroundColor: '#F1F5F9',
  },
  countSelected: { backgroundColor: 'rgba(255,255,255,0.25)' },
  countText: { color: '#475569', fontSize: 11, fontWeight: '800' },
  sectionHead: {
    flexDirection: 'row',
    alignItems: 'baseline',
    justifyContent: 'space-between',
    marginTop: 20,
    marginBottom: 10,
  },
  sectionTitle: { color: colors.text, fontSize: 17, fontWeight: '800' },
  muted: { color: colors.textMuted, fontSize: 12.5 },
  grid: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', rowGap: 12 },
  cell: { width: '48.2%' },
  voiceHead: { flexDirection: 'row', alignItems: 'center', gap: 12, marginTop: 24, marginBottom: 12 },
  voiceIcon: { width: 32, height: 32 },
  voiceDisc: { width: 32, height: 32, alignItems: 'center', justifyContent: 'center', borderRadius: 16 },
  voiceTitle: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  fresh: { height: 18, justifyContent: 'center', paddingHorizontal: 7, borderRadius: 9 },
  freshText: { color: '#FFFFFF', fontSize: 9, fontWeight: '800', letterSpacing: 0.8 },
  suggestion: {
    height: 220,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    paddingHorizontal: 10,
    borderRadius: 22,
    borderWidth: 1.5,
    borderStyle: 'dashed',
    borderColor: '#C7D2FE',
  },
  suggestionIcon: { width: 48, height: 48, marginBottom: 4 },
  suggestionDisc: {
    width: 48,
    height: 48,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 24,
    backgroundColor: '#E0E7FF',
  },
  suggestionTitle: { color: colors.text, fontSize: 13.5, fontWeight: '800', textAlign: 'center' },
  suggestionText: { color: colors.textMuted, fontSize: 12, textAlign: 'center' },
  suggest: { marginTop: 4, paddingVertical: 9, paddingHorizontal: 14, borderRadius: 12, backgroundColor: '#4338CA' },
  suggestText: { color: '#FFFFFF', fontSize: 12.5, fontWeight: '700' },
  empty: { alignItems: 'center', gap: 6, paddingVertical: 56 },
});
