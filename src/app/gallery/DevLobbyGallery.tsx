/*
 * Draws lobby scenes from invented data, so that they can be compared without joining a table. A
 * small set of options is expanded into seats and controls, the scene for the game's look is
 * picked, and a scale is worked out from the window. The number of people is local state, but the
 * countdown is read from and written to the lobby session store, which the scenes may share. A
 * second gallery draws the exports of the icon module.
 */
import { useState } from 'react';
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { resolveAvatarUrl } from '../../core/avatarAddress';
import { GAME_KEYS, GAMES, type GameKey, normalizeOptions, seatCount, type TableOptions } from '../../core/catalog';
import type { Table, User } from '../../core/store/records';
import type { LobbyControls } from '../../table/lobby/lobbyControls';
import type { LobbySeat } from '../../table/lobby/lobbyFacts';
import * as icons from '../../table/lobby/lobbyIcons';
import { lookOf } from '../../table/lobby/lobbyLooks';
import { LOBBY_SCENES } from '../../table/lobby/lobbyScenes';
import { useLobbySession } from '../../table/lobbySession';
import { ScalePress } from '../../ui/Buttons';
import { colors, spacing } from '../../ui/theme';

/**
 * Indexed by seat. Ten names match the upper limit of the people counter below.
 */
const NAMES = 'Kerem,Ayşe Nur,Mehmet Ali Karahanoğlu,Zeynep,Can,Elif,Burak,Derya,Okan,Selin'.split(',');

export interface FakeLobbyOptions {
  game: GameKey;
  /** Number of people in the lobby, including the player. */
  people?: number;
  /**
   * Number of people who are ready, counted back from the last taken seat.
   */
  ready?: number;
  /** Number of bots among the people; they come last. */
  bots?: number;
  /**
   * Also turns off inviting, whatever the invite option says.
   */
  counting?: boolean;
  options?: TableOptions;
  /**
   * Rounds and mode replace the defaults of 5 and 'TEK' only if the caller passes them, since they
   * are spread over those defaults.
   */
  rounds?: number;
  mode?: Table['mode'];
  invite?: boolean;
  /** A name for everybody, instead of the usual ones. */
  name?: string;
  /** The seat to which the player has moved. */
  mySeat?: number;
}

/** Returns an invented lobby, whose scene can be drawn without a service. */
export function fakeLobby({
  game,
  people = 3,
  ready = 1,
  bots = 0,
  counting = false,
  invite = true,
  name,
  mySeat = 0,
  ...table
}: FakeLobbyOptions) {
  const options = normalizeOptions(game, table.options);
  const total = seatCount(game, options);
  // People beyond the table's seats are dropped: 10 people at a table of 4 fill 4 seats.
  const filled = Math.min(people, total);
  const around = Array.from({ length: total }, (_, seat): LobbySeat => {
    const taken = seat < people;
    const player = { id: `u${seat}`, name: name ?? NAMES[seat], gender: seat % 2 ? 'F' : 'M', avatarUrl: '' } as User;
    // Ready seats and bots are both counted from the end, so they overlap: with 4 people, 2 ready
    // and 1 bot, seats 2 and 3 are ready and seat 3 is the bot. If ready exceeds the filled seats,
    // the bound goes negative and every taken seat is ready. Owner and VIP are fixed at seats 1
    // and 2, and appear only if those seats are taken.
    return {
      seat,
      player: taken ? player : null,
      avatarUrl: taken ? resolveAvatarUrl(player) : undefined,
      ready: taken && seat >= filled - ready,
      me: taken && seat === mySeat,
      owner: taken && seat === 1,
      bot: taken && seat >= filled - bots,
      vip: taken && seat === 2,
    };
  });
  // The cast through unknown means the compiler doesn't check this object against LobbyControls. A
  // scene that starts to use another control needs it added here by hand.
  return {
    game,
    options,
    total,
    around,
    filled,
    readyCount: Math.min(ready, filled),
    counting,
    classic: game === 'okey101' || game === 'okey',
    lobbyTable: { rounds: 5, mode: 'TEK', ...table },
    mySeat,
    status: 'Hazır ol, masa dolunca oyun başlar',
    canInvite: invite && !counting,
    canPickSeat: false,
    tableId: 'dev-1',
    onEmptySeat: () => {},
  } as unknown as LobbyControls;
}

/** One lobby's scene, sized as if the window were a phone in portrait. */
function LobbyScene(state: FakeLobbyOptions) {
  const window = useWindowDimensions();
  const look = lookOf(state.game);
  const width = Math.max(280, window.width - 24);
  const [otherPartsHeight, sceneHeight] = look.voice ? [446, 330] : [398, 338];
  // The smaller of the two ratios wins, so the scene fits both ways, but never below 0.6. With
  // voice, a window of 390 by 844 gives min(366 / 366, 394 / 330) = 1; one of 1200 by 800 is
  // limited by its height, 350 / 330, or about 1.06.
  const k = Math.max(0.6, Math.min(width / 366, (window.height - 4 - otherPartsHeight) / sceneHeight));
  const Scene = LOBBY_SCENES[look.key];
  return <Scene c={fakeLobby(state)} look={look} width={width} k={k} />;
}

/** The lobbies of all games, from empty to the countdown. */
export function DevLobbyGallery({ games = GAME_KEYS }: { games?: readonly GameKey[] }) {
  const [people, setPeople] = useState(3);
  // Each press of the button moves one step: null, 5, 4, 3, 2, 1, 0, then null again. Zero still
  // counts as counting, because the scenes test for null.
  const countdown = useLobbySession((state) => state.countdown);
  // Keeps the count from 0 to 10, so both the empty lobby and the full one can be reached.
  const change = (by: number) => setPeople(Math.min(10, Math.max(0, people + by)));
  return (
    <View style={styles.page}>
      <View style={styles.row}>
        <Button label="−" onPress={() => change(-1)} />
        <Text>{people}</Text>
        <Button label="+" onPress={() => change(1)} />
        <Button
          label="countdown"
          onPress={() =>
            useLobbySession.setState({ countdown: countdown === null ? 5 : countdown > 0 ? countdown - 1 : null })
          }
        />
      </View>
      {games.map((game) => (
        <View key={game} style={styles.scene}>
          <Text>{GAMES[game].name}</Text>
          <LobbyScene game={game} people={people} ready={Math.ceil(people / 2)} counting={countdown !== null} />
        </View>
      ))}
    </View>
  );
}

const Button = ({ label, onPress }: { label: string; onPress: () => void }) => (
  <ScalePress onPress={onPress} style={styles.button}>
    <Text>{label}</Text>
  </ScalePress>
);

/** Every icon of the lobby, in its default size and larger. */
export function DevLobbyIconGallery() {
  // Goes through the module's exports at run time, so a new icon appears by itself, and anything
  // exported there must be a component.
  return (
    <View style={styles.row}>
      {Object.entries(icons).map(([name, Icon]) => {
        // One type covers the props of all icons, so each is given a value whether it uses it or
        // not.
        const Drawn = Icon as React.ComponentType<{ size?: number; width?: number; color: string; value: number }>;
        // These icons are drawn in white and would vanish on the white tile, so they get the dark
        // one.
        const white = name.startsWith('Ready') || name === 'SendIcon';
        return (
          <View key={name} style={[styles.icon, white && styles.dark]}>
            <Drawn color={white ? '#FFFFFF' : colors.primaryDark} value={5} />
            {name === 'CrownIcon' ? (
              <Drawn width={40} color={colors.primaryDark} value={5} />
            ) : (
              <Drawn size={40} color={white ? '#FFFFFF' : colors.primaryDark} value={5} />
            )}
            <Text style={styles.name}>{name.replace('Icon', '')}</Text>
          </View>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  page: { gap: spacing.md },
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: spacing.sm },
  scene: { gap: spacing.sm },
  button: { paddingHorizontal: 14, paddingVertical: 8, borderRadius: 999, backgroundColor: '#FFFFFF' },
  icon: { width: 76, alignItems: 'center', gap: 4, padding: 6, borderRadius: 8, backgroundColor: '#FFFFFF' },
  dark: { backgroundColor: '#64748B' },
  name: { fontSize: 10 },
});
