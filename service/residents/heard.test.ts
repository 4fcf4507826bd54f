/*
 * Pins down the order in which Heard.next hands out lines; the fixed random source of 0 makes it
 * take the first fresh one.
 */
import { Heard } from './heard';

const never = () => 0;

test('what nobody has heard tonight comes first, then what was said longest ago, however often somebody is asked', () => {
  const heard = new Heard();
  const lines = ['Selam', 'Merhaba', 'İyi akşamlar'];
  const say = () => {
    const line = heard.next(lines, never)!;
    heard.add(line);
    return line;
  };
  expect([say(), say(), say(), say(), say()]).toEqual([...lines, 'Selam', 'Merhaba']);
});

test('what was said just now is left out for whoever can also be silent', () => {
  const heard = new Heard();
  heard.add('Selam');
  // Eleven others leave 'Selam' the oldest of the latest twelve, and 'Haydi' then pushes it out.
  for (let other = 0; other < 11; other++) heard.add(`${other}`);
  expect(heard.next(['Selam'], never, heard.latest())).toBeUndefined();
  heard.add('Haydi');
  expect(heard.next(['Selam'], never, heard.latest())).toBe('Selam');
});
