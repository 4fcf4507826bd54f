/*
 * Offers one large card for `okey101` and a row for each other visible game, and leads each tap to
 * a table, a lobby or a sheet of modes. The store decides what the large card shows: a way back
 * for a player who already has a game or a seat, otherwise quick play and a match against bots.
 * `usePlay` handles the taps on games and owns the sheet, while `useBotMatch` runs the bot match
 * from seat to start. Both report progress back, which disables the button or row concerned until
 * the attempt ends.
 */
import { Suspense, useRef, useState } from 'react';
import { ActivityIndicator, ScrollView, StyleSheet, Text, View } from 'react-native';
import { api } from '../core/api';
import { GAMES, type GameKey, gameStateOf, visibleGames } from '../core/catalog';
import { useAppStore } from '../core/store';
import { tableFailText } from '../core/tableActions';
import { hasTable } from '../games/okey101/play/record';
import { explainTableFail, showPlayingNotice, takeSeat } from '../table/guards';
import type { TileGame } from '../table/okeyModes';
import { quickPlayGame } from '../table/quickPlay';
import { ResumePrompt } from '../table/ResumePrompt';
import { Avatar } from '../ui/Avatar';
import { AppAlert } from '../ui/alert';
import { ScalePress } from '../ui/Buttons';
import { TAB_BAR_CONTENT_INSET } from '../ui/insets';
import { lazyScreen } from '../ui/lazyScreen';
import { MotionEnter } from '../ui/motion';
import { useRankMeta } from '../ui/rank';
import { useRequireAuth } from '../ui/requireAuth';
import { AppGradient } from '../ui/Surface';
import { TabHeader } from '../ui/TabHeader';
import { colors, radii, shadows, spacing } from '../ui/theme';

/**
 * Spread into the `createTable` call. `as const` keeps `mode` the literal type 'TEK' instead of a
 * plain string.
 */
const BOT_MATCH = { stake: 1000, rounds: 1, mode: 'TEK' } as const;

/**
 * The import sits in a callback, so the sheet's code isn't loaded along with this tab. It has to
 * render inside a `Suspense`, as in `usePlay`.
 */
export const ModeSheet = lazyScreen(() => import('./PlayModes').then((file) => file.PlayModes));

interface PlayTabProps {
  /**
   * Two overloads, so that the routes that need a game can't be called without one.
   */
  navigation: {
    navigate(route: 'Game' | 'Lobby' | 'LoginSheet' | 'Notifications' | 'Shop'): void;
    navigate(route: 'CreateTable' | 'GameHowTo', params: { game: GameKey }): void;
  };
}

/** The list of games: one tap seats the player at a table of theirs. */
export function PlayTab({ navigation }: PlayTabProps) {
  const settings = useAppStore((state) => state.appSettings);
  // Wins over `seated`: with both true, the button reads "Oyuna dön" and leads to the game, not to
  // the lobby.
  const playing = useAppStore((state) => hasTable(state.game));
  const seated = useAppStore((state) => state.lobbyTable !== null);
  const [opening, open] = useBotMatch(navigation);
  const { play, pending, sheet } = usePlay(navigation);
  // `okey101` has the large card above, so listing it here would show it twice.
  const others = visibleGames(settings).filter((key) => key !== 'okey101');

  return (
    <View style={styles.screen}>
      <TabHeader title="Oyna" navigation={navigation}>
        <Player />
      </TabHeader>
      <ScrollView contentContainerStyle={styles.list} showsVerticalScrollIndicator={false}>
        <MotionEnter>
          <AppGradient colors={['#24406F', '#131F3B']} style={styles.hero}>
            <Text style={styles.heroName}>{GAMES.okey101.name}</Text>
            <Text style={styles.heroBlurb}>{GAMES.okey101.blurb}</Text>
            {playing || seated ? (
              <HeroButton
                title={playing ? 'Oyuna dön' : 'Masana dön'}
                onPress={() => navigation.navigate(playing ? 'Game' : 'Lobby')}
              />
            ) : (
              <View style={styles.heroButtons}>
                <HeroButton title="Hemen oyna" onPress={() => play('okey101')} />
                <HeroButton title="Botlarla oyna" quiet busy={opening} onPress={open} />
              </View>
            )}
          </AppGradient>
        </MotionEnter>
        {others.map((key, index) => (
          <MotionEnter key={key} index={index + 1}>
            <GameRow
              game={key}
              open={gameStateOf(settings, key) === 'on'}
              busy={pending === key}
              onPress={() => play(key)}
            />
          </MotionEnter>
        ))}
      </ScrollView>
      {sheet}
      <ResumePrompt navigation={navigation} />
    </View>
  );
}

/** What a tap on a game does: the two tile games ask for the mode first, the others find a table at once. */
function usePlay(navigation: PlayTabProps['navigation']) {
  const requireAuth = useRequireAuth(navigation);
  const [pending, setPending] = useState<GameKey | null>(null);
  // The game whose modes are shown; null closes the sheet.
  const [modesOf, setModesOf] = useState<TileGame | null>(null);
  // Never goes back to false. The sheet isn't mounted before its first use, and afterwards stays
  // mounted with a null game when closed.
  const [wasOpened, setWasOpened] = useState(false);

  const play = (key: GameKey) => {
    // These games skip the sheet. The row is marked pending only once `requireAuth` runs the
    // callback, and `finally` clears the mark whether or not a table was found.
    if (key !== 'okey101' && key !== 'okey') {
      requireAuth(() => {
        setPending(key);
        void quickPlayGame(key, navigation).finally(() => setPending(null));
      });
      return;
    }
    // Read at the tap, not at the last render. The order matters: a running game comes before a
    // seat in a lobby, and only a player with neither gets the sheet. With no game but a
    // `lobbyTable`, a tap on `okey` leads to the lobby. Its row stays pressable while the player
    // is seated, unlike the large card's play buttons, which are replaced.
    const { game, lobbyTable } = useAppStore.getState();
    if (game?.phase === 'playing') showPlayingNotice();
    else if (lobbyTable) navigation.navigate('Lobby');
    else {
      requireAuth(() => {
        setWasOpened(true);
        setModesOf(key);
      });
    }
  };
  // Without a fallback, the `Suspense` shows nothing while the sheet's code loads, and the rest of
  // the tab stays in place.
  const sheet = wasOpened ? (
    <Suspense>
      <ModeSheet game={modesOf} onClose={() => setModesOf(null)} navigation={navigation} />
    </Suspense>
  ) : null;
  return { play, pending, sheet };
}

interface HeroButtonProps {
  title: string;
  quiet?: boolean;
  busy?: boolean;
  onPress: () => void;
}

/**
 * `busy` both dims the button and disables it, so the title stays readable while the match is
 * being opened.
 */
const HeroButton = ({ title, quiet = false, busy = false, onPress }: HeroButtonProps) => (
  <ScalePress
    disabled={busy}
    onPress={onPress}
    style={[styles.heroButton, quiet && styles.quietButton, busy && styles.busy]}
  >
    <Text numberOfLines={1} style={[styles.heroButtonText, quiet && styles.quietText]}>
      {title}
    </Text>
  </ScalePress>
);

function Player() {
  const { name, avatarUrl, gender, rank } = useAppStore((state) => state.user);
  const { label } = useRankMeta(rank);
  return (
    <View style={styles.player}>
      <Avatar uri={avatarUrl} gender={gender} size={44} />
      <View style={styles.flexible}>
        <Text numberOfLines={1} style={styles.playerName}>
          {name}
        </Text>
        <Text style={styles.muted}>{label} Lig</Text>
      </View>
    </View>
  );
}

interface GameRowProps {
  game: GameKey;
  /**
   * False disables the row and labels it "Yakında", so `onPress` can't fire for a closed game.
   */
  open: boolean;
  /** A table is being looked for. */
  busy: boolean;
  onPress: () => void;
}

const GameRow = ({ game, open, busy, onPress }: GameRowProps) => (
  <ScalePress disabled={!open || busy} activeScale={0.97} onPress={onPress} style={styles.row}>
    <View style={styles.flexible}>
      <Text style={styles.gameName}>{GAMES[game].name}</Text>
      <Text numberOfLines={2} style={styles.muted}>
        {GAMES[game].blurb}
      </Text>
    </View>
    {busy ? (
      <ActivityIndicator color={colors.primary} />
    ) : (
      <Text style={[styles.state, open ? styles.stateOpen : styles.stateSoon]}>{open ? 'Hemen oyna' : 'Yakında'}</Text>
    )}
  </ScalePress>
);

/** Opens a table, fills it with bots and begins. */
function useBotMatch(navigation: PlayTabProps['navigation']): [opening: boolean, open: () => void] {
  const [opening, setOpening] = useState(false);
  // A ref changes at once, whereas `opening` changes only with the next render, too late to stop a
  // second tap. The state is there for the button's look.
  const busy = useRef(false);

  async function open() {
    // Two taps in one moment would open two tables.
    if (busy.current) return;
    busy.current = true;
    setOpening(true);
    // `playBots` is passed as a function, so no table is created until `takeSeat` calls it. The
    // button stays busy until the whole sequence has ended, including the filling with bots.
    await takeSeat(() => playBots(navigation));
    busy.current = false;
    setOpening(false);
  }
  return [opening, () => void open()];
}

/**
 * Creates the table, shows the lobby, marks the player ready and then asks for bots, in that
 * order. The last two steps run while the lobby is already on screen.
 */
async function playBots(navigation: PlayTabProps['navigation']) {
  const { createTable, setLobbyReady, user } = useAppStore.getState();
  const opened = await createTable({ ...BOT_MATCH, gameType: 'okey101' });
  if (opened.ok) {
    navigation.navigate('Lobby');
    // The service starts the match, or its stake and its result would count for nothing. Should a step fail, the lobby
    // has a button for it.
    const { lobbyTable } = useAppStore.getState();
    // Read again after `createTable`, because the state taken at the top predates the new table.
    // With no table there is nothing to fill, so the sequence ends here.
    if (!lobbyTable) return;
    // The bots are requested only after the ready call has succeeded. A rejection of either call
    // ends here, so it can't keep `open` from resetting its busy flags.
    await setLobbyReady(user.id, true)
      .then(() => api.fillTableBots(lobbyTable.id))
      .catch(() => undefined);
  } else if (!explainTableFail(opened)) {
    // Reached only if `explainTableFail` hasn't dealt with the failure, so the player doesn't get
    // two messages. Only a lack of chips has a title of its own; the text below depends on the
    // reason in each case.
    AppAlert.alert(opened.reason === 'chips' ? 'Çip yetmiyor' : 'Masa açılmadı', tableFailText(opened.reason));
  }
}

/**
 * Variants such as `quietButton` and `busy` hold just what differs and must follow the base style
 * in the array to override it. The list's bottom padding lets its last row scroll clear of the tab
 * bar.
 */
const styles = StyleSheet.create({
  screen: { flex: 1 },
  flexible: { flex: 1 },
  player: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 10 },
  playerName: { color: colors.text, fontSize: 16, fontWeight: '800' },
  muted: { color: colors.textMuted, fontSize: 13, lineHeight: 18 },
  list: { gap: 10, paddingHorizontal: spacing.lg, paddingTop: spacing.xs, paddingBottom: TAB_BAR_CONTENT_INSET },
  hero: { gap: spacing.sm, padding: spacing.xl, borderRadius: radii.xl },
  heroName: { color: '#FFFFFF', fontSize: 24, fontWeight: '800' },
  heroBlurb: { color: '#C6D2E8', fontSize: 14, lineHeight: 20 },
  heroButtons: { flexDirection: 'row', gap: spacing.sm },
  heroButton: {
    flex: 1,
    alignItems: 'center',
    marginTop: spacing.sm,
    paddingVertical: 14,
    borderRadius: radii.lg,
    backgroundColor: colors.accent,
  },
  quietButton: { backgroundColor: 'rgba(255,255,255,0.14)' },
  quietText: { color: '#FFFFFF' },
  busy: { opacity: 0.6 },
  heroButtonText: { color: colors.primaryDarker, fontSize: 16, fontWeight: '800' },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    padding: spacing.lg,
    borderRadius: radii.lg,
    backgroundColor: colors.surface,
    ...shadows.soft,
  },
  gameName: { marginBottom: 2, color: colors.text, fontSize: 16, fontWeight: '700' },
  state: { paddingVertical: 5, paddingHorizontal: 10, borderRadius: radii.pill, fontSize: 12, fontWeight: '700' },
  stateOpen: { color: '#B93A2B', backgroundColor: colors.chipFree },
  stateSoon: { color: colors.textMuted, backgroundColor: colors.bgMint },
});
