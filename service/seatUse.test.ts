import { isPast, LOBBY } from './seatUse';
import type { Play, Seat } from './state';

const MATCH = 2000;
const LAST_MATCH = 1000;

// The player has used the seat last at 50, on the phone.
test.each<[boolean, string, from: 'phone' | 'tablet', at: number, playId: number, now: 'lobby' | 'match' | 'dealt']>([
  [false, 'the match that runs is left', 'phone', 60, MATCH, 'dealt'],
  [false, 'the player goes on with the tablet, and leaves there', 'tablet', 60, MATCH, 'dealt'],
  [true, 'the tablet was left in a tunnel, and the match goes on here', 'tablet', 40, MATCH, 'dealt'],
  [false, 'a word of the phone’s own was slower than its last move', 'phone', 40, MATCH, 'dealt'],
  [true, 'the match before this one was left here', 'phone', 60, LAST_MATCH, 'dealt'],
  [true, 'the match before this one was left there', 'tablet', 60, LAST_MATCH, 'dealt'],
  [false, 'the results are left here when the table waits again', 'phone', 60, LAST_MATCH, 'lobby'],
  [true, 'the results are left there when the player waits here for the next match', 'tablet', 60, LAST_MATCH, 'lobby'],
  [false, 'the lobby is left', 'phone', 60, LOBBY, 'lobby'],
  [false, 'the lobby is left there', 'tablet', 60, LOBBY, 'lobby'],
  [true, 'the lobby was left there before the player sat down here', 'tablet', 40, LOBBY, 'lobby'],
  [false, 'the lobby is left as its countdown runs out', 'phone', 60, LOBBY, 'match'],
  [true, 'the lobby was left before the player sat down again and began the match', 'phone', 60, LOBBY, 'dealt'],
  [true, 'the lobby was left there, and the match began here', 'tablet', 60, LOBBY, 'match'],
])('a leave is past: %s, when %s', (past, _situation, phone, usedAt, playId, now) => {
  const seat: Seat = { seat: 0, playerId: 'elif', ready: true, phone: 'phone', usedAt: 50 };
  const play = { startedAt: MATCH, begun: now === 'dealt' ? ['elif'] : undefined } as Play;
  expect(isPast({ phone, usedAt, playId }, seat, now === 'lobby' ? null : play)).toBe(past);
});
