/**
 * Prints how often each side wins when residents play a social game. `npx tsx scripts/bench/talkingGames.ts gece` takes
 * a few minutes: for each side and table size, it plays 300 matches among residents only, and 300 with each kind of
 * guest. Optional further arguments are the number of matches and a seed.
 */
import { mindOf as casusMindOf, doubtsOf } from '../../service/residents/casus/doubts';
import { chooseCasusMove } from '../../service/residents/casus/moves';
import type { ParsedLine as CasusMeans } from '../../service/residents/casus/parseLine';
import { blameOfSuspect, mindOf as geceMindOf } from '../../service/residents/gece/beliefs';
import type { ParsedLine as GeceMeans } from '../../service/residents/gece/parseLine';
import { type ScriptedPlayer, simulateMatch } from '../../service/residents/simulateMatch';
import { type MatchTalk, pick, type ResidentMove } from '../../service/residents/talk';
import { GAMES } from '../../src/core/catalog';
import { type CasusView, legalFromView as casusLegal } from '../../src/games/casus/rules/view';
import type { SeatView } from '../../src/games/engine';
import { type GeceView, legalFromView as geceLegal } from '../../src/games/gece/rules/view';
import { type Rng, seededRng } from '../../src/games/random';

type Habit = (view: SeatView, talk: MatchTalk, rng: Rng) => ResidentMove | null;

/** Time that a guest thinks before acting. */
const THINKING_SECONDS = 8;
/** In Casus Kim: time after which a guest who listens votes at random if nobody seems suspicious. */
const LISTENING_SECONDS = 14;

/** Takes part without chatting, and chooses at random. */
const casusByChance: Habit = (seatView, talk, rng) => {
  const view = seatView as CasusView;
  const phaseAction = view.phase === 'lastChance' ? 'guess' : 'ask';
  const actions = casusLegal(view).filter(({ type }) => ['answered', 'vote', phaseAction].includes(type));
  return talk.lasted < THINKING_SECONDS || view.myVote !== null || actions.length === 0
    ? null
    : { action: pick(actions, rng) };
};
/** Asks and answers as residents do, and votes in the given way. */
const casusAnswering =
  (vote: Habit): Habit =>
  (view, talk, rng) => {
    if (talk.lasted < THINKING_SECONDS) return null;
    return (view as CasusView).phase === 'vote'
      ? vote(view, talk, rng)
      : chooseCasusMove(view as CasusView, talk as MatchTalk<CasusMeans>, rng);
  };
/**
 * Votes for a player whose answer sounds odd, or otherwise for one who objected to a fitting answer, and names that
 * player in the chat. If there is no such player, listens for a while and then votes at random.
 */
const casusListening: Habit = (seatView, talk, rng) => {
  const view = seatView as CasusView;
  if (view.myVote !== null) return null;
  const doubts = doubtsOf(casusMindOf(view, talk as MatchTalk<CasusMeans>, rng));
  const suspect = doubts.find(({ verdict }) => verdict === 'odd') ?? doubts.find(({ verdict }) => verdict === 'fits');
  if (suspect) return { action: { type: 'vote', seat: suspect.seat }, say: `Bence ${view.players[suspect.seat].name}` };
  return talk.lasted < LISTENING_SECONDS ? null : casusByChance(view, talk, rng);
};
const geceByChance: Habit = (seatView, talk, rng) => {
  const view = seatView as GeceView;
  const legal = geceLegal(view);
  const hasChosen = view.myTarget !== null || typeof view.vote?.mine === 'number';
  if (!legal || legal.type === 'ready' || talk.lasted < THINKING_SECONDS || hasChosen) return null;
  return { action: { type: legal.type, seat: pick(legal.seats, rng) } };
};
/**
 * Once a day, names the player who seems most suspicious at that moment. Votes in the same way, and chooses all other
 * targets at random.
 */
const geceListening: Habit = (seatView, talk, rng) => {
  const view = seatView as GeceView;
  const type = geceLegal(view)?.type;
  if (type === 'target' || type === 'hunt' || talk.lasted < THINKING_SECONDS) return geceByChance(view, talk, rng);
  const others = view.seats.filter(({ alive, seat }) => alive && seat !== view.mySeat);
  const mind = geceMindOf(view, talk as MatchTalk<GeceMeans>, rng);
  const [suspect] = others.sort((a, b) => blameOfSuspect(mind, b.seat) - blameOfSuspect(mind, a.seat));
  if (type === 'vote') return view.vote?.mine === null ? { action: { type, seat: suspect.seat } } : null;
  const hasSpoken = talk.said.some(({ seat, round }) => seat === view.mySeat && round === view.round);
  return type && !hasSpoken && talk.lasted > 2 * THINKING_SECONDS ? { say: `Bence ${suspect.name}` } : null;
};
const chattering =
  (habit: Habit): Habit =>
  (view, talk, rng) => ({
    ...habit(view, talk, rng),
    ...(talk.lasted % 2 === 0 && { say: `Bir dakika ya, ${talk.said.length}` }),
  });

/** For each game, its two sides and the kinds of guests to compare. */
const TABLES = {
  casus: {
    sides: ['spy', 'agent'],
    guests: {
      'a silent guest': casusByChance,
      'a guest who never stops chatting': chattering(casusByChance),
      'a guest who votes at random': casusAnswering(casusByChance),
      'a guest who listens': casusAnswering(casusListening),
    },
  },
  gece: {
    sides: ['vampire', 'villager'],
    guests: {
      'a silent guest': geceByChance,
      'a guest who never stops chatting': chattering(geceByChance),
      'a guest who listens': geceListening,
    },
  },
};

const [name, matches = '300', seed = '1'] = process.argv.slice(2);
if (name !== 'casus' && name !== 'gece') throw new Error('Name a game: casus or gece');
const { sides, guests } = TABLES[name];
const sizes = GAMES[name].options.find(({ seats }) => seats)!.choices.map(({ value }) => value);

function printWinRates(who: string, role: string, guest?: ScriptedPlayer) {
  const winRates = sizes.map((players) => {
    const rng = seededRng(Number(seed));
    let wins = 0;
    for (let match = 0; match < Number(matches); match++)
      if (simulateMatch(name as keyof typeof TABLES, players, rng, guest).hasWon(role)) wins++;
    return `${((100 * wins) / Number(matches)).toFixed(0)} %`.padStart(10);
  });
  console.log(`${`${who} wins as ${role}`.padEnd(50)}${winRates.join('')}`);
}

console.log(`${matches} matches at each size`.padEnd(50) + sizes.map((size) => `${size} seats`.padStart(10)).join(''));
for (const role of sides) printWinRates('a resident', role);
for (const [who, moveOf] of Object.entries<Habit>(guests))
  for (const role of sides) printWinRates(who, role, { role, moveOf });
