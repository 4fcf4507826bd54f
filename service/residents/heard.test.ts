import { Heard } from './heard';

const never = () => 0;

test('what nobody has heard tonight comes first, then what was said longest ago, and nothing twice in a row', () => {
  const heard = new Heard();
  const lines = ['Selam', 'Merhaba', 'İyi akşamlar'];
  const say = () => {
    const line = heard.next(lines, never);
    if (line) heard.add(line);
    return line;
  };
  expect([say(), say(), say(), say()]).toEqual([...lines, undefined]);
  for (let other = 0; other < 9; other++) heard.add(`${other}`);
  expect(say()).toBeUndefined();
  heard.add('Haydi');
  expect(say()).toBe('Selam');
});
