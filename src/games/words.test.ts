/*
 * Checks the sentences that the sound tables of three games give for an event, and that an empty
 * name, used for the player's own moves, gives none.
 */
import { BATAK_SOUNDS } from './batak/sounds';
import type { GameEvent, SeatView } from './engine';
import { PISTI_SOUNDS } from './pisti/sounds';
import { TAVLA_SOUNDS } from './tavla/sounds';

const card = { id: 'D7', suit: 'D', rank: '7' };
/**
 * The 5 captured cards in the expected Pişti text come from `lastMove.count`, not from the event.
 */
const view = { mySeat: 0, lastMove: { count: 5 } } as unknown as SeatView;

test.each([
  [BATAK_SOUNDS, { kind: 'bid', value: 5 }, 'Ali: 5'],
  [BATAK_SOUNDS, { kind: 'pass' }, 'Ali: pas'],
  [BATAK_SOUNDS, { kind: 'play', card }, 'Ali: Karo 7'],
  [BATAK_SOUNDS, { kind: 'turn' }, undefined],
  [PISTI_SOUNDS, { kind: 'play', card, captured: true, pisti: 0 }, 'Ali: Karo 7, 5 kart aldı'],
  [PISTI_SOUNDS, { kind: 'play', card, captured: true, pisti: 10 }, 'Ali: Karo 7, pişti, 10 puan'],
  [TAVLA_SOUNDS, { kind: 'roll', dice: [6, 2] }, 'Ali: 6 ve 2'],
  [TAVLA_SOUNDS, { kind: 'move', from: 1, to: 3 }, '1. haneden 3. haneye'],
  [TAVLA_SOUNDS, { kind: 'move', from: 'bar', to: 3 }, 'Kırık taş 3. haneye'],
  [TAVLA_SOUNDS, { kind: 'move', from: 20, to: 'off' }, '20. haneden toplandı'],
])('in %j, the text read out for %j is %s, and players hear none for their own moves', ({ words }, event, expected) => {
  // A table without `words` gives undefined here, so only the rows that expect a text prove that
  // the function exists.
  const textFor = (name: string) => words?.(event as GameEvent, name, view);
  expect([textFor('Ali'), textFor('')]).toEqual([expected, undefined]);
});
