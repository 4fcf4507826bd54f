import { useRef, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { GAMES, type GameKey, gameStateOf, visibleGames } from '../core/catalog';
import { useAppStore } from '../core/store';
import { tableFailText } from '../core/tableActions';
import { Avatar } from '../ui/Avatar';
import { AppAlert } from '../ui/alert';
import { ScalePress } from '../ui/Buttons';
import { TAB_BAR_CONTENT_INSET } from '../ui/insets';
import { MotionEnter } from '../ui/motion';
import { useRankMeta } from '../ui/rank';
import { AppGradient } from '../ui/Surface';
import { TabHeader } from '../ui/TabHeader';
import { colors, radii, shadows, spacing } from '../ui/theme';

const BOT_MATCH = { stake: 1000, rounds: 1, mode: 'TEK' } as const;

interface PlayTabProps {
  navigation: {
    navigate(route: 'Game' | 'Lobby' | 'Notifications' | 'Shop'): void;
    navigate(route: 'CreateTable', params: { game: GameKey }): void;
  };
}

/** The list of games. 101 begins at once, against bots. */
export function PlayTab({ navigation }: PlayTabProps) {
  const settings = useAppStore((state) => state.appSettings);
  const playing = useAppStore((state) => state.game?.phase === 'playing');
  const [opening, open] = useBotMatch(navigation);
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
            <ScalePress
              disabled={opening}
              onPress={playing ? () => navigation.navigate('Game') : open}
              style={[styles.heroButton, opening && styles.busy]}
            >
              <Text style={styles.heroButtonText}>{playing ? 'Oyuna dön' : 'Botlarla oyna'}</Text>
            </ScalePress>
          </AppGradient>
        </MotionEnter>
        {others.map((key, index) => (
          <MotionEnter key={key} index={index + 1}>
            <GameRow
              game={key}
              open={gameStateOf(settings, key) === 'on'}
              onPress={() => navigation.navigate('CreateTable', { game: key })}
            />
          </MotionEnter>
        ))}
      </ScrollView>
    </View>
  );
}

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

const GameRow = ({ game, open, onPress }: { game: GameKey; open: boolean; onPress: () => void }) => (
  <ScalePress disabled={!open} activeScale={0.97} onPress={onPress} style={styles.row}>
    <View style={styles.flexible}>
      <Text style={styles.gameName}>{GAMES[game].name}</Text>
      <Text numberOfLines={2} style={styles.muted}>
        {GAMES[game].blurb}
      </Text>
    </View>
    <Text style={[styles.state, open ? styles.stateOpen : styles.stateSoon]}>{open ? 'Masa aç' : 'Yakında'}</Text>
  </ScalePress>
);

/** Opens a table, fills it with bots and begins. */
function useBotMatch(navigation: PlayTabProps['navigation']): [opening: boolean, open: () => void] {
  const [opening, setOpening] = useState(false);
  const busy = useRef(false);

  async function open() {
    // Two taps in one moment would open two tables.
    if (busy.current) return;
    busy.current = true;
    setOpening(true);
    const { createTable, startGameFromLobby } = useAppStore.getState();
    const opened = await createTable({ ...BOT_MATCH, gameType: 'okey101' }).catch(() => ({
      ok: false,
      reason: 'error',
    }));
    busy.current = false;
    setOpening(false);
    if (opened.ok) navigation.navigate(startGameFromLobby({ fillBots: true }) ? 'Game' : 'Lobby');
    else if (opened.reason === 'seated' && useAppStore.getState().lobbyTable) navigation.navigate('Lobby');
    else AppAlert.alert(opened.reason === 'chips' ? 'Çip yetmiyor' : 'Masa açılmadı', tableFailText(opened.reason));
  }
  return [opening, () => void open()];
}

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
  heroButton: {
    alignItems: 'center',
    marginTop: spacing.sm,
    paddingVertical: 14,
    borderRadius: radii.lg,
    backgroundColor: colors.accent,
  },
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
