/*
 * Shows the frame around a game without a server, by writing a made-up session into the store that
 * the frame's parts share. `state` picks an entry of `STATES`, and an effect puts it into
 * `useGameSession` after the first render. The view read back from there supplies only the times
 * for the countdowns. The look of the seats and the rows of the end card are fixed here, so they
 * stay the same in each state.
 */
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import type { GameKey } from '../../core/catalog';
import { type GameSessionState, initialGameSession, useGameSession } from '../../core/gameSession';
import type { SeatView } from '../../games/engine';
import { Countdown, formatLeft } from '../../table/countdown';
import { GameFrame } from '../../table/GameFrame';
import { GAME_THEME } from '../../table/gameLooks';
import { MatchEndCard } from '../../table/MatchEndCard';
import { openReport } from '../../table/report';
import { SeatAvatar } from '../../table/SeatAvatar';

const NAMES = ['Sen', 'Ayşe Nur', 'Mehmet Ali', 'Zeynep'];
/**
 * The ids follow the seats, `u0` to `u3`. The report opened below names `u1`, which is the player
 * in seat 1.
 */
const players = NAMES.map((name, seat) => ({ id: `u${seat}`, name, avatarUrl: '', isBot: seat === 3 }));
const RULES = [
  { title: 'Amaç', items: ['Bitiş puanına ilk ulaşan maçı kazanır.', 'Kart sırası geldiğinde elinden bir kart at.'] },
  { title: 'Puanlar', items: Array.from({ length: 12 }, (_, i) => `${i + 1} numaralı kuralın uzunca bir açıklaması.`) },
];

/**
 * A running match with 15 seconds left: the deadline is 15,000 ms after `serverNow`. `changes`
 * come last and replace whole fields, so `afk: [true]` leaves an array with one entry instead of
 * four.
 */
const table = (changes: object = {}): Partial<GameSessionState> => ({
  status: 'live',
  view: {
    gameType: 'pisti',
    seq: 1,
    phase: 'playing',
    matchOver: false,
    mySeat: 0,
    turn: 0,
    connected: [true, true, false, true],
    afk: [false, false, false, false],
    players,
    serverNow: 3_600_000,
    deadline: 3_615_000,
    ...changes,
  } as SeatView,
});
/**
 * Without a payout the result is null, as in `settling`. A payout of 0 still makes a result,
 * because the check is for undefined and not for a falsy value.
 */
const ended = (outcome: 'win' | 'lose' | 'draw', payout?: number): Partial<GameSessionState> => ({
  ...table({ matchOver: true }),
  end: { outcome },
  result: payout === undefined ? null : { ok: true, progress: null, chips: null, table: { payout } },
});

/** Everything that can be seen of the frame around a game, with made-up views. */
const STATES = {
  preparing: { status: 'connecting' },
  waiting: { status: 'waiting', info: '2/4' },
  error: { status: 'error' },
  playing: table(),
  away: { ...table({ afk: [true] }), status: 'reconnecting' },
  refused: { ...table(), rejected: { seq: 1, reason: 'Sıra sende değil' } },
  won: ended('win', 4000),
  lost: ended('lose', 0),
  drawn: ended('draw', 0),
  settling: ended('win'),
} satisfies Record<string, Partial<GameSessionState>>;

interface FrameGalleryProps {
  state?: keyof typeof STATES;
  /**
   * Chooses the theme whose main colour the end card takes, and the game that the session names.
   */
  game?: GameKey;
  dark?: boolean;
  /** Opens the report of a player over the table. */
  report?: boolean;
}

const nothing = () => {};

export function FrameGallery({ state = 'playing', game = 'pisti', dark = true, report = false }: FrameGalleryProps) {
  useEffect(() => {
    // The fields that all states share. They come before the chosen state in the merge below, so a
    // state may override them.
    const session = { active: true, gameType: game, tableId: 'dev-1', tableName: 'Kordon Masası', stake: 1000 };
    // Starting from a fresh session clears what the previous state set, such as `end` or
    // `rejected`, when `state` changes.
    useGameSession.setState({ ...initialGameSession(), ...session, ...STATES[state] });
    if (report) openReport({ id: 'u1', name: 'Ayşe Nur' }, 'table');
  }, [state, game, report]);
  // The first render comes before the effect, so there may be no view yet.
  const view = useGameSession((session) => session.view);
  // Each seat has 17 points fewer than the one before: 101, 84, 67 and 50.
  const rows = NAMES.map((name, seat) => ({ name, value: `${101 - 17 * seat} puan`, me: seat === 0, win: seat === 0 }));

  // The four seats show different looks side by side: 0 is the player with a countdown, 1 has a
  // badge, 2 is disconnected and 3 is dimmed. These come from the seat number, so changing
  // `connected` in `table` doesn't change the avatars.
  return (
    <GameFrame game={game} dark={dark} rules={RULES} onMinimize={nothing} onLeave={nothing}>
      <View style={styles.seats}>
        {players.map(({ id, name }, seat) => (
          <Countdown key={id} deadline={view?.deadline} serverNow={view?.serverNow}>
            {(left) => (
              <SeatAvatar
                id={id}
                name={name}
                dark={dark}
                isMe={seat === 0}
                active={seat < 2}
                progress={seat === 0 && left !== null ? left / 15_000 : undefined}
                connected={seat !== 2}
                dim={seat === 3}
                badge={seat === 1 ? 5 : undefined}
                label={seat === 0 ? formatLeft(left) : undefined}
              />
            )}
          </Countdown>
        ))}
      </View>
      <MatchEndCard
        rows={rows}
        subtitle="101 puana kadar oynandı"
        accent={GAME_THEME[game].main}
        onLobby={nothing}
        onClose={nothing}
      />
    </GameFrame>
  );
}

const styles = StyleSheet.create({
  seats: { flex: 1, flexDirection: 'row', flexWrap: 'wrap', alignContent: 'center', justifyContent: 'center', gap: 18 },
});
