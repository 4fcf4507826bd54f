import {
  accuses,
  isAccusation,
  type Line,
  linesBy,
  type Mind,
  otherLivingSeats,
  proofOfLie,
  seatsAccusedBy,
} from './beliefs';
import type { ClaimableRole, GeceLineKind } from './lines';
import { isShortLine } from './parseLine';

/** Details that a line can mention besides "{who}". */
export interface GeceLineDetails {
  /** The player's own words. */
  quoted?: string;
  dead?: number;
  role?: ClaimableRole;
}

export interface SuspicionReason extends GeceLineDetails {
  kind: GeceLineKind;
}

/** Seconds after which a day counts as late. Late in the day, silence can be held against a player, for example. */
export const DAY_IS_LATE_AFTER_S = 30;
const MAX_QUOTE_LENGTH = 40;
const isOfKind =
  (...kinds: GeceLineKind[]) =>
  ({ means }: Line) =>
    means.kind !== undefined && kinds.includes(means.kind);
/** Whether a line counts as an accusation without proof. Any accusation by a person does. */
const isUnfounded = (line: Line) =>
  isAccusation(line) && (!line.line || isOfKind('suspected', 'agreed', 'found')(line));
const quote = (line?: Line): GeceLineDetails | undefined =>
  line && line.text.length <= MAX_QUOTE_LENGTH ? { quoted: line.text } : undefined;

interface Case {
  me: Mind;
  who: number;
  /** Everything that this player has said, and what they have said today. */
  lines: readonly Line[];
  linesToday: readonly Line[];
  /** What everybody has said today. */
  today: readonly Line[];
  /** The player who died last night. */
  victim?: number;
  isLate: boolean;
}

/**
 * For each accusation with a reason: a function that checks whether residents can make it against a player. Few of them
 * prove anything, but they give the village something to talk about.
 */
const REASONS: { readonly [Kind in GeceLineKind]?: (about: Case) => GeceLineDetails | boolean | undefined } = {
  exposed: ({ me, who }) => {
    const { line, role, holder } = proofOfLie(me, who) ?? {};
    return holder?.dead && quote(line) && { ...quote(line), role, dead: holder.seat };
  },
  changed: ({ lines }) => new Set(lines.flatMap(({ means }) => means.claims ?? [])).size > 1,
  wrong: ({ me, lines }) => {
    const innocent = me.view.seats.filter(({ dead, role }) => dead && role !== 'vampire').map(({ seat }) => seat);
    const line = lines.findLast((one) => quote(one) && innocent.some((seat) => accuses(one, seat)));
    return line && { ...quote(line), dead: innocent.find((seat) => accuses(line, seat)) };
  },
  caught: ({ lines }) => quote(lines.find(isOfKind('awake'))),

  silent: ({ linesToday, isLate }) => isLate && linesToday.length === 0,
  undecided: ({ linesToday, isLate }) => isLate && linesToday.length > 1 && !linesToday.some(isAccusation),
  scattered: ({ me, who, isLate }) => isLate && seatsAccusedBy(me, who).length > 2,
  baseless: ({ linesToday }) => quote(linesToday.findLast((line) => isUnfounded(line) && isShortLine(line.text))),
  followed: ({ linesToday }) => quote(linesToday.findLast(isOfKind('agreed'))),
  fabled: ({ linesToday }) => quote(linesToday.findLast(isOfKind('slept'))),
  dodged: ({ linesToday, lines }) =>
    !lines.some((line) => line.means.claims || isOfKind('slept', 'awake')(line)) &&
    quote(linesToday.findLast(isOfKind('denied'))),

  silenced: ({ me, who, victim }) =>
    victim !== undefined && seatsAccusedBy(me, victim, me.view.round - 1).includes(who) && { dead: victim },
  neighbouring: ({ me, who, victim }) =>
    victim !== undefined && [1, me.view.seats.length - 1].includes(Math.abs(victim - who)) && { dead: victim },
  tearful: ({ who, today, victim }) => today[0]?.seat === who && isOfKind('mourned')(today[0]) && { dead: victim },
  wavered: ({ me, who }) => {
    const [before, now] = [me.view.round - 1, me.view.round].map((day) => seatsAccusedBy(me, who, day));
    return before.length === 1 && now.length === 1 && before[0] !== now[0] && me.view.seats[before[0]].alive;
  },
  vengeful: ({ who, today }) =>
    today.some(
      (line, at) =>
        line.seat === who &&
        isUnfounded(line) &&
        today.slice(0, at).some((one) => accuses(one, who) && accuses(line, one.seat)),
    ),
  hasty: ({ who, today }) => {
    const accusers = today.filter(isAccusation);
    return accusers.length > 1 && accusers[0].seat === who;
  },
  overlooked: ({ who, today, isLate }) =>
    isLate && today.filter(isAccusation).length > 2 && !today.some((line) => accuses(line, who)),
  unasked: ({ linesToday, today }) =>
    linesToday.some(isOfKind('slept')) && !today.some(({ means }) => means.answer === 'slept'),
  brief: ({ me, who, linesToday, today, isLate }) =>
    isLate &&
    linesToday.length === 1 &&
    otherLivingSeats(me).every((seat) => seat === who || today.filter((line) => line.seat === seat).length > 1),
};

function noticedReasons(me: Mind, who: number): SuspicionReason[] {
  const { lastNight, phase, round } = me.view;
  const about: Case = {
    me,
    who,
    lines: linesBy(me, who),
    linesToday: linesBy(me, who, round),
    today: me.said.filter((line) => line.round === round),
    victim: lastNight?.victim ?? undefined,
    isLate: phase === 'day' && me.talk.lasted >= DAY_IS_LATE_AFTER_S,
  };
  return Object.entries(REASONS).flatMap(([kind, findFacts]) => {
    const facts = findFacts(about);
    return facts ? { kind: kind as GeceLineKind, ...(facts !== true && facts) } : [];
  });
}

/**
 * Returns what this resident can hold against a player. Leaves out what a resident has already said about them today,
 * words that somebody has already quoted exactly, and what could also be held against this resident.
 */
export function reasonsAgainst(me: Mind, who: number): SuspicionReason[] {
  const ownKinds = noticedReasons(me, me.view.mySeat).map(({ kind }) => kind);
  const wasSaid = ({ kind, quoted }: SuspicionReason) =>
    me.said.some(
      (said) =>
        (said.round === me.view.round && said.means.kind === kind && accuses(said, who)) ||
        (quoted !== undefined && said.text.includes(`“${quoted}”`)),
    );
  return noticedReasons(me, who).filter((reason) => !ownKinds.includes(reason.kind) && !wasSaid(reason));
}
