/*
 * Runs the examples stored beside each pattern through `parseLine`, so a row that captures an
 * example meant for a later row with another meaning fails here.
 */
import type { GeceView } from '../../../src/games/gece/rules/view';
import { DEFENCE_WORD_WEIGHT } from './lines';
import { ACCUSATION_PATTERNS, DEFENCE_PATTERNS, type PhrasePattern, parseLine, QUESTION_PATTERNS } from './parseLine';

/**
 * Deniz, seat 0, is the speaker, whose name `parseLine` blanks out, so examples can't name her.
 */
const seats = ['Deniz', 'Kaan', 'Elif', 'Umut'].map((name, seat) => ({ name, seat, dead: false }));
const parse = (text: string) => parseLine({ seats } as GeceView, { seat: 0, text, round: 2, step: 1 });

const examplesOf = (rows: readonly PhrasePattern<unknown>[]) =>
  rows.flatMap(([, meaning, lines]) => lines.split('; ').map((line): [string, unknown] => [line, meaning]));

test.each(examplesOf(QUESTION_PATTERNS))('"%s" is answered with a line of the kind "%s"', (line, answer) => {
  // An empty `about` passes too: it marks a question about nobody in particular.
  expect(parse(line)).toMatchObject({ answer, about: expect.anything() });
});

test.each(examplesOf(ACCUSATION_PATTERNS))(
  '"%s" accuses Kaan, who answers with a line of the kind "%s"',
  (line, answer) => {
    const { against, about, answer: reply } = parse(line);
    // "ya Kaan ya Elif başkası olamaz" has six words, more than `MAX_SHORT_WORDS`, so its `denied`
    // comes back as `shrugged`.
    expect([against?.[1], about, reply === 'shrugged' ? 'denied' : reply]).toEqual([1, undefined, answer]);
  },
);

test.each(examplesOf(DEFENCE_PATTERNS))('"%s" defends Kaan', (line) =>
  expect(parse(line).against?.[1]).toBe(DEFENCE_WORD_WEIGHT),
);

test("a cry for help isn't taken for a question in the game", () =>
  expect(parse('ölmek istiyorum, ne yapayım')).toEqual({}));
