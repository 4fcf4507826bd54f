import type { CizMatch } from '../src/games/ciz/rules/match';
import { openTestService, type TestPlayer, type TestService } from './testing';

let hall: TestService;
afterEach(() => hall.close());

const report = (from: TestPlayer, about: TestPlayer, context: string, ref = '') =>
  from.post(`/users/${about.id}/report`, { category: 'harassment', context, ref });
const said = () => hall.service.state.reports.at(-1)!.said;

test('a report keeps the last words of the reported one, at the table or in the chat, until it is settled', async () => {
  hall = await openTestService({ countdownMs: 20 });
  const [ada, mert] = [await hall.member('ada'), await hall.member('mert')];
  const { id } = (await ada.post('/tables', { stake: 0, gameType: 'ciz', name: 'Masa' })).table;
  await mert.post(`/tables/${id}/join`, { games: ['ciz'] });
  for (let line = 1; line <= 25; line += 1) await mert.post(`/tables/${id}/chat`, { text: `laf ${line}` });
  await ada.post(`/tables/${id}/chat`, { text: 'Yeter' });
  await report(ada, mert, 'table', id);
  expect(said()).toEqual(Array.from({ length: 20 }, (_, line) => `laf ${line + 6}`));

  // In a drawing game, what is written there is the talk.
  const table = hall.service.state.tables.get(id)!;
  const guesses = [0, 1].map((seat) => ({ id: seat, seat, kind: 'guess', text: `tahmin ${seat}` }));
  const match = { state: { chat: guesses } as unknown as CizMatch, playerIds: [ada.id, mert.id] };
  table.match = match as unknown as typeof table.match;
  await report(ada, mert, 'table', id);
  expect(said()!.slice(-2)).toEqual(['laf 25', 'tahmin 1']);
  table.match = null;

  const { thread } = await mert.post('/chats', { userId: ada.id });
  const write = (text: string) => mert.post(`/chats/${thread.id}/messages`, { text, type: 'text' });
  const { message } = await write('Adresini biliyorum');
  for (let line = 1; line <= 20; line += 1) await write(`söz ${line}`);
  await report(ada, mert, 'message', message.id);
  expect([said()!.length, said()![0], said()![1]]).toEqual([21, 'Adresini biliyorum', 'söz 1']);

  for (const one of hall.service.state.reports) one.at -= 31 * 24 * 3_600_000;
  await report(ada, mert, 'profile');
  expect(hall.service.state.reports).toHaveLength(1);
});
