/*
 * Pins the texts and colours derived from the catalog and the look tables, so a change to a game's
 * options or main colour shows up here.
 */
import { lookRgba, newGameLine, peopleText } from './gameLooks';

test.each([
  ['okey', '4 kişi'],
  ['renk', '2–4 kişi'],
  ['pisti', '2 kişi'],
  ['gece', '5–10 kişi'],
  ['ciz', '3–8 kişi'],
] as const)('%s is played by %s', (game, people) => expect(peopleText(game)).toBe(people));

// Covers options given as text, missing options and a target of 70, which becomes 101.
test.each([
  ['okey101', {}, '101 Okey'],
  ['renk', {}, 'Renk Atak · 4 kişi · Çanak açık · Üst üste +2 açık · 15 sn'],
  ['pisti', { target: '51' }, 'Pişti · 51 puan · 15 sn'],
  ['pisti', { target: 70 }, 'Pişti · 101 puan · 15 sn'],
  ['batak', null, 'Batak · Tekli · 11 El · İhaleli'],
  ['casus', undefined, 'Casus Kim? · 8 kişi · 1 casus · 8 dk · İstanbul'],
] as const)('describes a table of %s with options %j as "%s"', (game, options, line) => {
  expect(newGameLine(game, options)).toBe(line);
});

test("returns a game's main colour with an opacity", () =>
  expect(lookRgba('okey101', 0.08)).toBe('rgba(232, 93, 76, 0.08)'));
