/*
 * Checks which line RecentLines.next returns once lines have been added, with a random source of 0
 * that picks the first new one.
 */
import { RecentLines } from './recentLines';

const pickFirst = () => 0;

test('never runs out: lines that nobody has said yet come first, then those said longest ago', () => {
  const recentLines = new RecentLines();
  const lines = ['Selam', 'Merhaba', 'İyi akşamlar'];
  const say = () => {
    const line = recentLines.next(lines, pickFirst)!;
    recentLines.add(line);
    return line;
  };
  expect([say(), say(), say(), say(), say()]).toEqual([...lines, 'Selam', 'Merhaba']);
});

test('can leave out the 12 latest lines, even if none remains', () => {
  const recentLines = new RecentLines();
  recentLines.add('Selam');
  // With these eleven, 'Selam' is just within the 12 latest lines; adding 'Haydi' makes it the
  // thirteenth from the end.
  for (let other = 0; other < 11; other++) recentLines.add(`${other}`);
  expect(recentLines.next(['Selam'], pickFirst, recentLines.latest())).toBeUndefined();
  recentLines.add('Haydi');
  expect(recentLines.next(['Selam'], pickFirst, recentLines.latest())).toBe('Selam');
});
