/*
 * Builds matches for tests: `newOkeyMatch` deals a whole match from a fixed seed, and then chosen
 * parts are replaced, so a test states only the tiles it depends on.
 */
import type { BotSkill, SetupSeat } from '../../engine';
import { seededRng } from '../../random';
import { SEATS } from '../../tilekit/rules/deal';
import { parseTiles, TEST_OKEY } from '../../tilekit/rules/testTiles';
import { newOkeyMatch, type OkeyMatch } from './match';

export const createTestBotSeats = (skillOf: (seat: number) => BotSkill): SetupSeat[] =>
  Array.from({ length: SEATS }, (_, seat) => ({
    id: `bot${seat}`,
    name: `Bot ${seat}`,
    avatarUrl: null,
    isBot: true,
    level: 1,
    isVip: false,
    skill: skillOf(seat),
  }));

/**
 * Creates a match in which seat 0 is on turn with `hand`, and the indicator is the blue 6. `offered` is what seat 3 has
 * discarded.
 */
export function createMatchWithHand(hand: string, changes: Partial<OkeyMatch> = {}, offered = ''): OkeyMatch {
  const setup = { seats: createTestBotSeats(() => 'medium'), starter: 0, tableId: 't1', startScore: 20 };
  const match = newOkeyMatch(setup, seededRng(1));
  const players = match.players.map((player, seat) => ({
    ...player,
    ...(seat === 0 && { hand: parseTiles(hand) }),
    ...(seat === 3 && { discards: parseTiles(offered) }),
  }));
  // `changes` is spread last, so it wins over everything set here. A hand of 15 tiles counts as
  // already drawn, while one of 14 or 3 tiles leaves the draw open.
  return {
    ...match,
    players,
    okey: TEST_OKEY,
    indicator: parseTiles('b6')[0],
    drawn: parseTiles(hand).length === 15,
    ...changes,
  };
}
