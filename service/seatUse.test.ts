/*
 * Checks which late requests to leave a table are ignored. Each row combines the phone that sends
 * the request, the time of leaving, the match it names and the stage the table has reached since.
 * The test builds a seat and a match from these values and compares the verdict with the first
 * column.
 */
import { isStaleLeave, PLAY_ID_WITHOUT_MATCH } from './seatUse';
import type { Seat, StakedMatch } from './state';

/**
 * The start time of a match is also the `playId` that a request names. Both ids must differ from
 * `PLAY_ID_WITHOUT_MATCH`.
 */
const MATCH = 2000;
const LAST_MATCH = 1000;

// In all cases, the seat says that the player last used it on the phone, at time 50.
test.each<[boolean, string, from: 'phone' | 'tablet', at: number, playId: number, now: 'lobby' | 'match' | 'dealt']>([
  [false, 'the player leaves the running match', 'phone', 60, MATCH, 'dealt'],
  [false, 'the player has continued on the tablet and leaves there', 'tablet', 60, MATCH, 'dealt'],
  [true, 'the player left on an offline tablet and has continued on the phone', 'tablet', 40, MATCH, 'dealt'],
  [false, "the phone's own leave is older than its last move", 'phone', 40, MATCH, 'dealt'],
  [true, 'the phone left the previous match', 'phone', 60, LAST_MATCH, 'dealt'],
  [true, 'the tablet left the previous match', 'tablet', 60, LAST_MATCH, 'dealt'],
  [false, 'the phone leaves the results after the table has reopened', 'phone', 60, LAST_MATCH, 'lobby'],
  [
    true,
    'the tablet leaves the results while the player waits for the next match on the phone',
    'tablet',
    60,
    LAST_MATCH,
    'lobby',
  ],
  [false, 'the phone leaves the lobby', 'phone', 60, PLAY_ID_WITHOUT_MATCH, 'lobby'],
  [false, 'the tablet leaves the lobby', 'tablet', 60, PLAY_ID_WITHOUT_MATCH, 'lobby'],
  [
    true,
    'the tablet left the lobby before the player sat down on the phone',
    'tablet',
    40,
    PLAY_ID_WITHOUT_MATCH,
    'lobby',
  ],
  [false, 'the phone leaves the lobby as the countdown ends', 'phone', 60, PLAY_ID_WITHOUT_MATCH, 'match'],
  [
    true,
    'the phone left the lobby before the player sat down again and began the match',
    'phone',
    60,
    PLAY_ID_WITHOUT_MATCH,
    'dealt',
  ],
  [true, 'the tablet left the lobby, and the match began on the phone', 'tablet', 60, PLAY_ID_WITHOUT_MATCH, 'match'],
])('`isStaleLeave` is %s if %s', (expected, _situation, phone, usedAt, playId, stage) => {
  const seat: Seat = { seat: 0, playerId: 'elif', ready: true, phone: 'phone', usedAt: 50 };
  // In stage "match", the match exists but the player hasn't seen it, so a request from the lobby
  // still counts. In "dealt", `begun` lists the player, and the same request is out of date.
  const play = { startedAt: MATCH, begun: stage === 'dealt' ? ['elif'] : undefined } as StakedMatch;
  expect(isStaleLeave({ phone, usedAt, playId }, seat, stage === 'lobby' ? null : play)).toBe(expected);
});
