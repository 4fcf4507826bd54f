import { CONTENT_DEFAULTS } from '../src/core/contentDefaults';
import { openTestService, type TestPlayer } from './testing';

test('a new chat and every gift are worth a notice, further words are not', async () => {
  const hall = await openTestService();
  const [one, two] = [await hall.member('elif', 90_000), await hall.member('mert')];
  const { id } = (await one.post('/chats', { userId: two.id })).thread;
  const say = (text: string, more = {}) => one.post(`/chats/${id}/messages`, { type: 'text', text, ...more });
  const told = async (player: TestPlayer) =>
    (await player.get('/notifications')).notifications.map(
      ({ kind, body, refId, read }: Record<string, unknown>) => `${kind} ${refId === id} ${body}${read ? ' ✓' : ''}`,
    );
  const [tea] = CONTENT_DEFAULTS.gifts.items;

  await say('Selam');
  await say('Orada mısın?');
  await say(`${tea.label} hediyesi gönderildi`, { type: 'gift', giftId: tea.id });
  expect(await told(two)).toEqual([`gift true 🎁 ${tea.label} hediyesi`, 'message true Selam']);
  await two.post('/notifications/read', { all: true });
  await two.post(`/chats/${id}/hide`);
  await new Promise((done) => setTimeout(done, 2));
  await say('Yine ben');
  expect((await told(two)).slice(0, 2)).toEqual(['message true Yine ben', `gift true 🎁 ${tea.label} hediyesi ✓`]);
  await two.get(`/chats/${id}/messages`);
  expect((await told(two))[0]).toBe('message true Yine ben ✓');
  expect(await told(one)).toEqual([]);
  await hall.close();
});
