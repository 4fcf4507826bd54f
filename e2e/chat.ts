import { newAccount } from '../service/players';
import type { Thread } from '../service/state';
import type { Journeys, World } from './journey';
import { bringKeyboard, KEYBOARD, mustBeAbove } from './keyboard';
import { startNetworkProxy } from './networkProxy';
import type { Player } from './player';

const CHIPS = 1_000_000;
const PHOTO = {
  name: 'foto.gif',
  mimeType: 'image/gif',
  buffer: Buffer.from('R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7', 'base64'),
};

const accountOf = (world: World, name: string) =>
  [...world.state.accounts.values()].find((account) => account.name === name)!;

/**
 * Creates a chat between Elif and Mert with `count` greetings. If Mert has no phone in a journey, only the service
 * knows him.
 */
function acquaint(world: World, count = 1) {
  const { accounts } = world.state;
  if (!accountOf(world, 'Mert Kaya'))
    accounts.set('mert', newAccount({ id: 'mert', name: 'Mert Kaya', city: 'Ankara' }));
  const [elif, mert] = [accountOf(world, 'Elif Yıldız'), accountOf(world, 'Mert Kaya')];
  for (const account of [elif, mert]) account.chips = CHIPS;
  const messages = Array.from({ length: count }, (_, i) => ({
    id: `m${i}`,
    from: i % 2 === 0 ? elif.id : mert.id,
    text: `Merhaba ${i + 1}`,
    type: 'text' as const,
    at: Date.now() - (count - i) * 60_000,
  }));
  const thread: Thread = {
    id: 'c:eski',
    members: [elif.id, mert.id],
    messages,
    updatedAt: Date.now(),
    readAt: {},
    hiddenAt: {},
  };
  world.state.threads.set(thread.id, thread);
  return { elif, mert, thread };
}

async function openChat(player: Player, name: string) {
  await player.tap('Mesajlar');
  // Players who are online also appear above the chats, but there they lead to the profile.
  await player.tap(player.page.getByRole('button', { name: new RegExp(`${name}.*Merhaba`) }));
  await player.see('Merhaba 1');
}

/** Returns the messages on the screen from top to bottom: their texts, or "photo" for a photo. */
const talkOf = ({ page }: Player) =>
  page.evaluate(() =>
    [...document.querySelectorAll('[aria-label=Sohbet] [data-key]')].map((row) => {
      if (row.querySelector('[aria-label^="Fotoğrafı aç"]')) return 'photo';
      return row.querySelector('[dir=auto]')?.textContent;
    }),
  );

async function until(what: string, condition: () => Promise<boolean> | boolean, patience = 60_000) {
  for (const end = Date.now() + patience; !(await condition()); ) {
    if (Date.now() > end) throw new Error(`Timed out waiting until ${what}`);
    await new Promise((next) => setTimeout(next, 200));
  }
}

async function write(player: Player, text: string) {
  await player.type('Mesaj', text);
  await player.page.keyboard.press('Enter');
}

async function give(player: Player, gift: RegExp) {
  await player.tap(player.page.getByLabel('Hediye gönder').last());
  await player.tap(player.find(gift));
  await player.seeNo('Dokun, hediye sohbette açılsın');
}

async function sendPhoto(player: Player) {
  await player.tap(player.find(/^Resim gönder/));
  const choosing = player.page.waitForEvent('filechooser');
  await player.tap('Galeri');
  await (await choosing).setFiles(PHOTO);
  // The sheet keeps the focus until it has closed.
  await player.seeNo('Galeri');
}

/**
 * Intercepts the requests that change something. Each address first responds like a captive portal, then like a
 * firewall, then like a server during a rollout. From then on the service gets every request twice, and the response
 * arrives truncated.
 */
async function layWrongLine(player: Player) {
  const wrong = [{ contentType: 'text/html', body: '<html>Otel</html>' }, { status: 403 }, { status: 404 }];
  const left = new Map<string, typeof wrong>();
  player.expectError(/40[34]/);
  await player.page.route(/\/v1\//, async (route) => {
    const [method, address] = [route.request().method(), route.request().url()];
    if (method === 'GET') return route.continue();
    const answers = left.get(address) ?? [...wrong];
    left.set(address, answers);
    const inItsPlace = answers.shift();
    if (inItsPlace) return route.fulfill(inItsPlace);
    await route.fetch();
    const answer = await route.fetch();
    return route.fulfill({ response: answer, body: (await answer.text()).slice(0, -1) });
  });
}

export const alsoPlain = [
  'over a bad connection both players see the same chat, with every message once, in order and paid for once',
];

export const journeys: Journeys = {
  'over a bad connection both players see the same chat, with every message once, in order and paid for once': async (
    world,
  ) => {
    const ayse = await world.newMember('Elif Yıldız');
    const proxy = await startNetworkProxy(world.address);
    const can = await world.newMember('Mert Kaya', proxy.address);
    can.expectError(/ERR_|WebSocket/);
    const { elif, mert, thread } = acquaint(world);
    await openChat(ayse, 'Mert Kaya');
    await openChat(can, 'Elif Yıldız');

    proxy.slowDown(250);
    await write(can, 'bir');
    await write(can, 'iki');
    await write(ayse, 'Duyuyor musun?');
    // Drops the connection while a message is in flight. Messages written before it returns have to wait.
    proxy.disconnect();
    await write(can, 'üç');
    await write(can, 'üç');
    await can.page.waitForTimeout(1500);
    proxy.reconnect();
    await until('all texts have arrived', () => thread.messages.length === 6);

    await sendPhoto(can);
    await can.see(/^Fotoğrafı aç/);
    await write(can, 'Bak');
    await until('the photo has arrived', () => thread.messages.some(({ type }) => type === 'image'));
    // The service gets the gift, but its response is lost.
    await give(can, /^Kahve, /);
    await until('the gift has arrived', () => thread.messages.some(({ type }) => type === 'gift'));
    proxy.disconnect();
    await can.page.waitForTimeout(1000);
    proxy.reconnect();
    proxy.slowDown(0);
    await write(ayse, 'Teşekkürler');

    const wanted = ['photo', 'Bak', 'Kahve', 'Teşekkürler'];
    await until('both players see the same chat', async () => {
      const [hers, his] = await Promise.all([talkOf(ayse), talkOf(can)]);
      return hers.length === 10 && hers.join() === his.join() && hers.slice(-4).join() === wanted.join();
    });
    const his = (await talkOf(can)).filter((text) => ['bir', 'iki', 'üç'].includes(text ?? ''));
    if (his.join() !== 'bir,iki,üç,üç') throw new Error(`The messages are in the wrong order: ${his}`);
    // Mert has paid for five texts, a photo and a coffee, Elif for two texts.
    const paid = [CHIPS - mert.chips, CHIPS - elif.chips];
    if (paid.join() !== [5 * 1000 + 3000 + 400, 2 * 1000].join()) throw new Error(`Paid ${paid}`);
    await can.tap(can.page.getByLabel('Hediye gönder').last());
    await can.see('991.600');
    proxy.close();
  },

  'messages arrive once and a block takes effect even if wrong responses come first': async (world) => {
    const ayse = await world.newMember('Elif Yıldız');
    const { elif, mert, thread } = acquaint(world);
    await openChat(ayse, 'Mert Kaya');
    await layWrongLine(ayse);
    await write(ayse, 'bir');
    await write(ayse, 'iki');
    await give(ayse, /^Kahve, /);
    await until('everything has arrived', () => thread.messages.length === 4);
    await until('she sees everything', async () => (await talkOf(ayse)).join() === 'Merhaba 1,bir,iki,Kahve');
    if (CHIPS - elif.chips !== 2 * 1000 + 400) throw new Error(`Paid ${CHIPS - elif.chips}`);
    await ayse.tap('Sohbet menüsü');
    await ayse.tap('Engelle');
    await ayse.see('Bu kişiyi engelle');
    await ayse.tap('Engelle');
    await until('the service has saved the block', () => elif.blocked.includes(mert.id));
    await ayse.page.unrouteAll({ behavior: 'wait' });
  },

  'drafts and unsent messages survive leaving the chat and reloading the app': async (world) => {
    const ayse = await world.newMember('Elif Yıldız');
    ayse.expectError(/ERR_/);
    const { thread } = acquaint(world);
    await openChat(ayse, 'Mert Kaya');
    const mustHold = async (text: string) => {
      const begun = await ayse.page.getByRole('textbox', { name: 'Mesaj' }).inputValue();
      if (begun !== text) throw new Error(`The text field contains "${begun}"`);
    };
    await ayse.type('Mesaj', 'Bu akşam');
    await ayse.tap('Geri');
    await openChat(ayse, 'Mert Kaya');
    await mustHold('Bu akşam');

    await ayse.page.route(/\/messages$/, (request) => request.abort());
    await write(ayse, 'Bu akşam');
    await ayse.see('Bu akşam');
    await ayse.type('Mesaj', 'Yarın');
    await ayse.page.unroute(/\/messages$/);
    await ayse.reload();
    await until('the message has been sent', () => thread.messages.at(-1)?.text === 'Bu akşam');
    await ayse.tap('Mesajlar');
    await ayse.tap(ayse.page.getByRole('button', { name: /Mert Kaya.*Bu akşam/ }));
    await ayse.see('Merhaba 1');
    await mustHold('Yarın');
    if ((await talkOf(ayse)).join() !== 'Merhaba 1,Bu akşam') throw new Error(`The chat shows ${await talkOf(ayse)}`);
  },

  'the last message and the text field stay visible with the keyboard, in landscape and in a split window': async (
    world,
  ) => {
    const ayse = await world.newMember('Elif Yıldız');
    await ayse.page.addInitScript(bringKeyboard, KEYBOARD);
    await ayse.reload();
    acquaint(world, 30);
    await ayse.tap('Mesajlar');
    await ayse.tap('Mert Kaya');
    await ayse.see('Merhaba 30');
    await ayse.tap('Mesaj');
    for (const [width, height] of [
      [360, 640],
      [640, 430],
      [360, 480],
      [360, 640],
    ]) {
      await ayse.page.setViewportSize({ width, height });
      await mustBeAbove(ayse, ayse.find('Mesaj'), 'Mesaj');
      await mustBeAbove(ayse, ayse.find('Merhaba 30'), 'Merhaba 30');
    }
  },

  'the chat keeps its scroll position when messages arrive, and scrolls to one that the player sends': async (
    world,
  ) => {
    const ayse = await world.newMember('Elif Yıldız');
    const { thread, mert } = acquaint(world, 60);
    await ayse.tap('Mesajlar');
    await ayse.tap('Mert Kaya');
    // Wait until the chat has slid in. Its list can't be scrolled before that.
    await ayse.find('Merhaba 60').click({ trial: true });
    await ayse.drag({ x: 180, y: 120 }, { x: 180, y: 520 });
    const placeOf = async (text: string) => (await ayse.find(text).boundingBox())!.y;
    // The list keeps scrolling for a moment.
    await ayse.page.waitForTimeout(1500);
    const before = await placeOf('Merhaba 50');
    thread.messages = [
      ...thread.messages,
      { id: 'news', from: mert.id, text: 'Orada mısın?', type: 'text', at: Date.now() },
    ];
    await ayse.see('Orada mısın?');
    if ((await placeOf('Merhaba 50')) !== before) throw new Error('The new message moved the list');

    // The same holds at the very first message, and when many messages arrive at once.
    await ayse.page.getByRole('log', { name: 'Sohbet' }).evaluate((list) => list.scrollTo(0, -list.scrollHeight));
    const first = (await ayse.boxOf('Merhaba 1')).y;
    const flood = Array.from({ length: 40 }, (_, i) => ({ ...thread.messages.at(-1)!, id: `n${i}`, text: `Hey ${i}` }));
    thread.messages = [...thread.messages, ...flood];
    await ayse.see('Hey 39');
    if ((await placeOf('Merhaba 1')) !== first) throw new Error('The new messages moved the list');
    await write(ayse, 'Buradayım');
    await until('the sent message is visible', async () => (await placeOf('Buradayım')) < 600);
  },

  'blocking a player in a chat confirms it and returns to the list, where the chat is gone': async (world) => {
    const ayse = await world.newMember('Elif Yıldız');
    const { elif, mert } = acquaint(world);
    await openChat(ayse, 'Mert Kaya');
    await ayse.tap('Sohbet menüsü');
    await ayse.tap('Engelle');
    await ayse.see('Bu kişiyi engelle');
    // The confirmation is visible only for a moment.
    await Promise.all([ayse.see('Engellendi'), ayse.tap('Engelle')]);
    await ayse.see('Mesajlar');
    await ayse.seeNo('Mert Kaya');
    await until('the service has saved the block', () => elif.blocked.includes(mert.id));
  },
  'blocking a player on one phone takes effect on the other one too': async (world) => {
    const phones = [await world.newMember('Elif Yıldız'), await world.newMember('Elif Yıldız')];
    acquaint(world);
    for (const phone of phones) await openChat(phone, 'Mert Kaya');
    await phones[0].tap('Sohbet menüsü');
    await phones[0].tap('Engelle');
    await phones[0].see('Bu kişiyi engelle');
    await phones[0].tap('Engelle');
    await phones[1].see('Bu kişiyi engelledin');
  },
};
