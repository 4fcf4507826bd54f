/*
 * Serves one poll question per calendar day in Turkey and brings together players who chose the
 * same option. Requests derive the current question from the clock, which also empties the stored
 * answers and picks once the day has changed. Answers that players send are stored, while those of
 * other residents are computed from their id and the day, so they stay the same between requests.
 * From both, the view builds the totals and the list of players who agree. A match draws one of
 * these at random, stores the pick and notifies the drawn player.
 */
import type { FastifyInstance } from 'fastify';
import { requireSignIn } from './accounts';
import { dateInTurkey, TURKEY_OFFSET_MS } from './calendar';
import { DAILY_POLL_QUESTIONS } from './dailyQuestions';
import { bodyFields, parseIntegerInRange } from './input';
import { notifyPlayer } from './notices';
import { findAllPlayers, findPlayerOrRefuse, hasBlockBetween, isVip, shortUserRecord } from './players';
import { refuse } from './refusal';
import type { Service } from './service';
import type { Account } from './state';

const HOUR = 3_600_000;
const DAY = 24 * HOUR;
/**
 * Applies per day, because a new day drops the picks together with the answers.
 */
const MAX_PICKS = 3;
const MAX_PREVIEW_FACES = 3;

/** Turns a text into a number from 0 to 1. The same text always gives the same number. */
function fractionOf(text: string): number {
  // For "a", `sum` becomes 31 * 7 + 97 = 314 and the result about 0.487; for "b", 315 and about
  // 0.495. The remainder keeps all products small enough for exact integers, and the result stays
  // below 1.
  let sum = 7;
  for (const letter of text) sum = (31 * sum + letter.charCodeAt(0)) % 999_983;
  // Texts that differ only in their last letter have almost the same `sum`. The factor moves their results further
  // apart.
  return ((sum * 7919) % 999_983) / 999_983;
}

/** The question of the day. Players see how many have given the same answer, and VIP members can meet some of them. */
export function dailyQuestionRoutes(app: FastifyInstance, service: Service) {
  const { state, settings } = service;

  function questionAt(now: number) {
    const day = dateInTurkey(now);
    // `Date.parse` reads the day as midnight UTC, so subtracting the offset gives midnight in
    // Turkey.
    const opens = Date.parse(day) - TURKEY_OFFSET_MS + settings.questionHour * HOUR;
    // The number of days since 1970 selects the question, so the list repeats after its last
    // entry: with 7 questions, day 10 shows index 3.
    const [text, ...options] = DAILY_POLL_QUESTIONS[Math.floor(Date.parse(day) / DAY) % DAILY_POLL_QUESTIONS.length];
    // The first request of a new day replaces the whole object. Call `questionAt` before reading
    // `state.dayAnswers`, or you may get yesterday's answers.
    if (state.dayAnswers.day !== day) state.dayAnswers = { day, options: new Map(), matches: new Map() };
    return { day, opens, isOpen: now >= opens, text, options };
  }

  /**
   * Returns a player's answer. About half of the residents have answered by the time the question opens, and others
   * follow one after the other.
   */
  function answerOf(
    player: Account,
    { day, opens, options }: ReturnType<typeof questionAt>,
    now: number,
  ): number | undefined {
    const chosen = state.dayAnswers.options.get(player.id);
    if (chosen !== undefined || !player.resident) return chosen;
    // Spreads the residents from 12 hours before the opening to 12 hours after it. Swapping id and
    // day in the text below gives a second number, so the option doesn't depend on the time.
    const answeredAt = opens + (fractionOf(`${player.id} ${day}`) - 0.5) * DAY;
    // Residents slightly prefer the first options. Otherwise the bars of all options would be about equally long.
    return answeredAt <= now ? Math.floor(fractionOf(`${day} ${player.id}`) ** 1.3 * options.length) : undefined;
  }

  function view(player: Account, now = Date.now()) {
    const question = questionAt(now);
    const { day, opens, isOpen, text, options } = question;
    const people = findAllPlayers(service);
    const answers = people.flatMap((one) => {
      const option = answerOf(one, question, now);
      return option === undefined ? [] : [{ one, option }];
    });
    // Stays undefined until the player has answered. `answers` contains no undefined option, so
    // `alike` is then empty.
    const ownOption = state.dayAnswers.options.get(player.id);
    const alike = answers
      .filter(({ one, option }) => option === ownOption && mayMeet(player, one))
      .map(({ one }) => shortUserRecord(one));
    const matches = state.dayAnswers.matches.get(player.id) ?? [];
    // With the offset added, the UTC text shows the time in Turkey: if `questionHour` is 9, it
    // ends in 09:00:00.
    const nextStart = new Date((isOpen ? opens + DAY : opens) + TURKEY_OFFSET_MS).toISOString();
    return {
      alike,
      sameAnswer: {
        enabled: true,
        active: isOpen,
        title: 'Aynı cevap',
        nextStart: nextStart.slice(0, 19).replace('T', ' '),
        question: isOpen ? { id: day, text, options } : null,
        myAnswer: ownOption ?? null,
        totals: options.map((_, index) => answers.filter(({ option }) => option === index).length),
        participants: answers.length,
        isVip: isVip(player),
        picks: { used: matches.length, max: MAX_PICKS },
        same: {
          count: alike.length,
          preview: alike.slice(0, MAX_PREVIEW_FACES).map(({ avatarUrl, gender }) => ({ avatarUrl, gender })),
        },
        matches: isVip(player)
          ? people.filter((one) => matches.includes(one.id) && mayMeet(player, one)).map(shortUserRecord)
          : [],
      },
    };
  }

  // Guests count in the totals, but nobody can meet them. A block also hides a player who was
  // matched earlier, though that pick stays used.
  const mayMeet = (player: Account, one: Account) =>
    one.id !== player.id && one.provider !== 'guest' && !hasBlockBetween(player, one);

  app.get(
    '/v1/events/today',
    requireSignIn(service, (player) => ({ sameAnswer: view(player).sameAnswer })),
  );

  app.post(
    '/v1/events/answer',
    requireSignIn(service, (player, request) => {
      const { questionId, option } = bodyFields(request.body);
      const { day, isOpen, options } = questionAt(Date.now());
      // The id of a question is its day, so an answer to yesterday's question that arrives after
      // midnight is refused instead of counting for today's.
      if (!isOpen || questionId !== day) refuse(409, 'event_closed');
      const chosen = parseIntegerInRange(option, 0, options.length - 1) ?? refuse(422, 'option_invalid');
      // An answer is final for the day. Nothing is awaited between this check and `set`, so two
      // simultaneous requests can't both pass.
      if (state.dayAnswers.options.has(player.id)) refuse(409, 'already_answered');
      state.dayAnswers.options.set(player.id, chosen);
      service.changed();
      return { sameAnswer: view(player).sameAnswer };
    }),
  );

  app.post(
    '/v1/events/match',
    requireSignIn(service, (player) => {
      const { alike, sameAnswer } = view(player);
      if (!sameAnswer.active) refuse(409, 'event_closed');
      if (sameAnswer.myAnswer === null) refuse(409, 'answer_first');
      if (!isVip(player)) refuse(403, 'vip_required');
      // Read this only after `view`, which may have replaced `dayAnswers` for a new day.
      const { matches } = state.dayAnswers;
      const matchedIds = matches.get(player.id) ?? [];
      if (matchedIds.length >= MAX_PICKS) refuse(409, 'no_picks_left');
      const left = alike.filter(({ id }) => !matchedIds.includes(id));
      if (left.length === 0) refuse(409, 'nobody_left');
      // With 4 players left and a random number of 0.6, this takes index 2.
      const match = left[Math.floor(service.rng() * left.length)];
      // The pick is stored for this player only. The other one gets a notice, but uses none of
      // their own picks.
      matches.set(player.id, [...matchedIds, match.id]);
      service.changed();
      notifyPlayer(service, findPlayerOrRefuse(service, match.id), {
        kind: 'same_answer',
        title: 'Aynı cevabı verdiniz',
        body: `${player.name} günün sorusunda seninle eşleşti`,
        refId: player.id,
        from: player,
      });
      return { sameAnswer: view(player).sameAnswer, match };
    }),
  );
}
