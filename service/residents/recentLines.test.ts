import { RecentLines } from './recentLines';

const never = () => 0;

test('never runs out: lines nobody has heard tonight come first, then those said longest ago', () => {
  const heard = new RecentLines();
  const lines = ['Selam', 'Merhaba', 'İyi akşamlar'];
  const say = () => {
    const line = heard.next(lines, never)!;
    heard.add(line);
    return line;
  };
  expect([say(), say(), say(), say(), say()]).toEqual([...lines, 'Selam', 'Merhaba']);
});

test('can leave out the 12 latest lines, even if none remains', () => {
  const heard = new RecentLines();
  heard.add('Selam');
  for (let other = 0; other < 11; other++) heard.add(`${other}`);
  expect(heard.next(['Selam'], never, heard.latest())).toBeUndefined();
  heard.add('Haydi');
  expect(heard.next(['Selam'], never, heard.latest())).toBe('Selam');
});
