/*
 * Tests private chats between two players from both ends: what the phones show, and what the
 * service has stored and charged. Most tests put a ready-made chat into the service's state with
 * `createChat`, open it on a phone, and then compare the rendered rows with the same live `thread`
 * and account objects. Connection faults come from a proxy between phone and service, or from
 * intercepted requests in the browser. Because the service lags behind the screen, `until` polls
 * its state before a test goes on to a step that depends on it.
 */
import { newAccount } from '../service/players';
import type { Thread } from '../service/state';
import type { Journeys, JourneyWorld } from './journey';
import { expectAboveKeyboard, KEYBOARD_HEIGHT, simulateKeyboard } from './keyboard';
import { startNetworkProxy } from './networkProxy';
import type { Player } from './player';

/**
 * Both accounts start with this balance, so the difference from it is exactly what a player has
 * paid.
 */
const CHIPS = 1_000_000;
const PHOTO = {
  name: 'foto.gif',
  mimeType: 'image/gif',
  buffer: Buffer.from('R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7', 'base64'),
};

/**
 * The result is undefined if nobody has that name, despite the `!`. `createChat` relies on this to
 * find out whether Mert still needs an account.
 */
const accountOf = (world: JourneyWorld, name: string) =>
  [...world.state.accounts.values()].find((account) => account.name === name)!;

/**
 * Creates a chat between Elif and Mert with `count` greetings. If Mert hasn't signed in on a phone, also creates his
 * account on the service.
 */
function createChat(world: JourneyWorld, count = 1) {
  const { accounts } = world.state;
  if (!accountOf(world, 'Mert Kaya'))
    accounts.set('mert', newAccount({ id: 'mert', name: 'Mert Kaya', city: 'Ankara' }));
  const [elif, mert] = [accountOf(world, 'Elif Yıldız'), accountOf(world, 'Mert Kaya')];
  // This overwrites the balance, so a test has to call `createChat` before anything that costs
  // chips.
  for (const account of [elif, mert]) account.chips = CHIPS;
  // The senders alternate, starting with Elif, and the times are a minute apart, oldest first.
  // With a count of 3, the greetings are three, two and one minutes old, and Elif sent the first
  // and the last.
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
  // The service and the test share this object from here on. Tests watch `thread.messages` to see
  // what has arrived, and replace it to let messages arrive.
  world.state.threads.set(thread.id, thread);
  return { elif, mert, thread };
}

async function openChat(player: Player, name: string) {
  await player.tap('Mesajlar');
  // Tap the chat itself. Players who are online also appear above the chats, where a tap opens their profile.
  await player.tap(player.page.getByRole('button', { name: new RegExp(`${name}.*Merhaba`) }));
  // The chat has to contain the first greeting for this wait to end. Tests with long chats open
  // them without this function.
  await player.see('Merhaba 1');
}

/** Returns the messages that the chat has rendered, from top to bottom: their texts, or "photo" for a photo. */
const shownMessages = ({ page }: Player) =>
  page.evaluate(() =>
    [...document.querySelectorAll('[aria-label=Sohbet] [data-key]')].map((row) => {
      // This check comes first, so a photo is reported as such whatever text its row contains. A
      // gift has no case of its own and is reported by the first text in its row, such as "Kahve".
      if (row.querySelector('[aria-label^="Fotoğrafı aç"]')) return 'photo';
      return row.querySelector('[dir=auto]')?.textContent;
    }),
  );

async function until(what: string, condition: () => Promise<boolean> | boolean, timeout = 60_000) {
  // The condition is checked before the deadline, so a condition that already holds returns at
  // once, and a slow last check still counts if it succeeds.
  for (const end = Date.now() + timeout; !(await condition()); ) {
    if (Date.now() > end) throw new Error(`Timed out waiting until ${what}`);
    await new Promise((next) => setTimeout(next, 200));
  }
}

/**
 * Returns without waiting for the message to arrive, so a caller can drop the connection while it
 * is on its way.
 */
async function write(player: Player, text: string) {
  await player.type('Mesaj', text);
  await player.page.keyboard.press('Enter');
}

async function sendGift(player: Player, gift: RegExp) {
  await player.tap(player.page.getByLabel('Hediye gönder').last());
  await player.tap(player.find(gift));
  await player.seeNo('Dokun, hediye sohbette açılsın');
}

async function sendPhoto(player: Player) {
  await player.tap(player.find(/^Resim gönder/));
  // Start listening before the tap and await the result after it. Otherwise the file chooser could
  // open before anyone listens for it.
  const chooser = player.page.waitForEvent('filechooser');
  await player.tap('Galeri');
  await (await chooser).setFiles(PHOTO);
  // Wait until the dialog has closed, because it keeps the focus until then.
  await player.seeNo('Galeri');
}

/**
 * Intercepts all requests that change something. The first three responses from each address are wrong: one as from a
 * captive portal, one as from a firewall, and one as from a server during a rollout. After that, the service gets every
 * request twice, and the response arrives truncated.
 */
async function breakResponses(player: Player) {
  // These responses are given without passing the request on, so the service doesn't know about
  // the first three attempts.
  const wrongResponses = [{ contentType: 'text/html', body: '<html>Otel</html>' }, { status: 403 }, { status: 404 }];
  const remainingByAddress = new Map<string, typeof wrongResponses>();
  player.expectError(/40[34]/);
  await player.page.route(/\/v1\//, async (route) => {
    const [method, address] = [route.request().method(), route.request().url()];
    if (method === 'GET') return route.continue();
    // Each address gets its own copy, because `shift` below empties the array. With a shared one,
    // only the first three requests overall would fail.
    const remaining = remainingByAddress.get(address) ?? [...wrongResponses];
    remainingByAddress.set(address, remaining);
    const wrongResponse = remaining.shift();
    if (wrongResponse) return route.fulfill(wrongResponse);
    // The first response is thrown away. The service has now handled the request once, so the
    // second fetch shows whether a repeated message or gift is stored and charged again.
    await route.fetch();
    const response = await route.fetch();
    // Without its last character, a body such as {"a":1} becomes {"a":1 and can't be parsed,
    // although the request has succeeded.
    return route.fulfill({ response, body: (await response.text()).slice(0, -1) });
  });
}

/**
 * This has to match the key in `journeys` letter for letter, so rename both together.
 */
export const journeysToRepeatWithoutExtras = [
  'over a bad connection both players see the same chat, with every message once, in order and paid for once',
];

export const journeys: Journeys = {
  'over a bad connection both players see the same chat, with every message once, in order and paid for once': async (
    world,
  ) => {
    const elif = await world.newMember('Elif Yıldız');
    // Only Mert connects through the proxy. Elif's connection stays up, so her messages keep
    // arriving while his wait.
    const proxy = await startNetworkProxy(world.address);
    const mert = await world.newMember('Mert Kaya', proxy.address);
    mert.expectError(/ERR_|WebSocket/);
    const { elif: elifsAccount, mert: mertsAccount, thread } = createChat(world);
    await openChat(elif, 'Mert Kaya');
    await openChat(mert, 'Elif Yıldız');

    proxy.slowDown(250);
    await write(mert, 'bir');
    await write(mert, 'iki');
    await write(elif, 'Duyuyor musun?');
    // Drop the connection while a message is in flight. Messages written before the connection returns have to wait.
    proxy.disconnect();
    // The same text twice is intended. Removing duplicates by text would lose one of these, so
    // both have to arrive as separate messages.
    await write(mert, 'üç');
    await write(mert, 'üç');
    await mert.page.waitForTimeout(1500);
    proxy.reconnect();
    // Six are the greeting, Elif's question and Mert's four texts.
    await until('all texts have arrived', () => thread.messages.length === 6);

    await sendPhoto(mert);
    await mert.see(/^Fotoğrafı aç/);
    await write(mert, 'Bak');
    await until('the photo has arrived', () => thread.messages.some(({ type }) => type === 'image'));
    // Drop the connection as soon as the service has the gift, so that its response is lost.
    await sendGift(mert, /^Kahve, /);
    await until('the gift has arrived', () => thread.messages.some(({ type }) => type === 'gift'));
    proxy.disconnect();
    await mert.page.waitForTimeout(1000);
    proxy.reconnect();
    proxy.slowDown(0);
    await write(elif, 'Teşekkürler');

    const lastMessages = ['photo', 'Bak', 'Kahve', 'Teşekkürler'];
    await until('both players see the same chat', async () => {
      const [hers, his] = await Promise.all([shownMessages(elif), shownMessages(mert)]);
      // Ten are the six from before plus the photo, "Bak", the gift and Elif's thanks. Only the
      // last four have a fixed place here, because Elif's question may land anywhere among Mert's
      // first texts.
      return hers.length === 10 && hers.join() === his.join() && hers.slice(-4).join() === lastMessages.join();
    });
    // Both phones show the same list by now, so checking his is enough. The filter drops Elif's
    // question, whose position may vary.
    const his = (await shownMessages(mert)).filter((text) => ['bir', 'iki', 'üç'].includes(text ?? ''));
    if (his.join() !== 'bir,iki,üç,üç') throw new Error(`The messages are in the wrong order: ${his}`);
    // Mert has paid for five texts, a photo and a coffee, Elif for two texts.
    const paid = [CHIPS - mertsAccount.chips, CHIPS - elifsAccount.chips];
    if (paid.join() !== [5 * 1000 + 3000 + 400, 2 * 1000].join()) throw new Error(`Paid ${paid}`);
    await mert.tap(mert.page.getByLabel('Hediye gönder').last());
    // The phone has to show the same balance as the service: 1,000,000 less 5,000 for texts, 3,000
    // for the photo and 400 for the coffee.
    await mert.see('991.600');
    proxy.close();
  },

  'messages arrive once and a block takes effect even if wrong responses come first': async (world) => {
    const elif = await world.newMember('Elif Yıldız');
    const { elif: elifsAccount, mert: mertsAccount, thread } = createChat(world);
    await openChat(elif, 'Mert Kaya');
    // The chat is already open, so the wrong responses hit only what Elif does from here on.
    await breakResponses(elif);
    await write(elif, 'bir');
    await write(elif, 'iki');
    await sendGift(elif, /^Kahve, /);
    await until('everything has arrived', () => thread.messages.length === 4);
    await until('she sees everything', async () => (await shownMessages(elif)).join() === 'Merhaba 1,bir,iki,Kahve');
    // Two texts and a coffee cost 2,400. Charging for a repeated request would make it more.
    if (CHIPS - elifsAccount.chips !== 2 * 1000 + 400) throw new Error(`Paid ${CHIPS - elifsAccount.chips}`);
    await elif.tap('Sohbet menüsü');
    await elif.tap('Engelle');
    await elif.see('Bu kişiyi engelle');
    await elif.tap('Engelle');
    await until('the service has saved the block', () => elifsAccount.blocked.includes(mertsAccount.id));
    // Waits for handlers that are still running, so that none of them is cut off when the test
    // ends.
    await elif.page.unrouteAll({ behavior: 'wait' });
  },

  'drafts and unsent messages survive leaving the chat and reloading the app': async (world) => {
    const elif = await world.newMember('Elif Yıldız');
    elif.expectError(/ERR_/);
    const { thread } = createChat(world);
    await openChat(elif, 'Mert Kaya');
    // Reads the field once without retrying, so the chat has to be open before this is called.
    const expectDraft = async (text: string) => {
      const draft = await elif.page.getByRole('textbox', { name: 'Mesaj' }).inputValue();
      if (draft !== text) throw new Error(`The text field contains "${draft}"`);
    };
    await elif.type('Mesaj', 'Bu akşam');
    await elif.tap('Geri');
    await openChat(elif, 'Mert Kaya');
    await expectDraft('Bu akşam');

    // Only requests whose address ends in "/messages" fail. The message stays on the phone while
    // the rest of the app keeps working.
    await elif.page.route(/\/messages$/, (request) => request.abort());
    await write(elif, 'Bu akşam');
    await elif.see('Bu akşam');
    // Now there is an unsent message and a newer draft in the same chat. The reload must keep them
    // apart: send the first one and put the second one back into the field.
    await elif.type('Mesaj', 'Yarın');
    await elif.page.unroute(/\/messages$/);
    await elif.reload();
    await until('the message has been sent', () => thread.messages.at(-1)?.text === 'Bu akşam');
    await elif.tap('Mesajlar');
    await elif.tap(elif.page.getByRole('button', { name: /Mert Kaya.*Bu akşam/ }));
    await elif.see('Merhaba 1');
    await expectDraft('Yarın');
    // The exact comparison also fails if the message appears twice, once as unsent and once as
    // sent.
    if ((await shownMessages(elif)).join() !== 'Merhaba 1,Bu akşam')
      throw new Error(`The chat shows ${await shownMessages(elif)}`);
  },

  'the last message and the text field stay visible with the keyboard, in landscape and in a split window': async (
    world,
  ) => {
    const elif = await world.newMember('Elif Yıldız');
    await elif.page.addInitScript(simulateKeyboard, KEYBOARD_HEIGHT);
    await elif.reload();
    createChat(world, 30);
    await elif.tap('Mesajlar');
    await elif.tap('Mert Kaya');
    await elif.see('Merhaba 30');
    await elif.tap('Mesaj');
    // The field was tapped only once, so the keyboard has to stay open through these sizes. The
    // last one repeats the first, to check that the layout recovers.
    for (const [width, height] of [
      [360, 640],
      [640, 430],
      [360, 480],
      [360, 640],
    ]) {
      await elif.page.setViewportSize({ width, height });
      await expectAboveKeyboard(elif, elif.find('Mesaj'), 'Mesaj');
      await expectAboveKeyboard(elif, elif.find('Merhaba 30'), 'Merhaba 30');
    }
  },

  'the chat keeps its scroll position when messages arrive, and scrolls to one that the player sends': async (
    world,
  ) => {
    const elif = await world.newMember('Elif Yıldız');
    const { thread, mert: mertsAccount } = createChat(world, 60);
    await elif.tap('Mesajlar');
    await elif.tap('Mert Kaya');
    // Wait until the chat has loaded, because there is nothing to scroll before that.
    await elif.find('Merhaba 60').click({ trial: true });
    // Dragging down by 400 pixels brings older messages into view, so the list no longer rests at
    // its end.
    await elif.drag({ x: 180, y: 120 }, { x: 180, y: 520 });
    const topOf = async (text: string) => (await elif.find(text).boundingBox())!.y;
    // The list keeps scrolling for a moment.
    await elif.page.waitForTimeout(1500);
    const before = await topOf('Merhaba 50');
    thread.messages = [
      ...thread.messages,
      { id: 'news', from: mertsAccount.id, text: 'Orada mısın?', type: 'text', at: Date.now() },
    ];
    await elif.see('Orada mısın?');
    // The position has to be exactly the same, which is why the list must have stopped scrolling
    // before `before` is measured.
    if ((await topOf('Merhaba 50')) !== before) throw new Error('The new message moved the list');

    // Scroll up to the very first message. Now the list must not move either, even if many messages arrive at once.
    await elif.page.getByRole('log', { name: 'Sohbet' }).evaluate((list) => list.scrollTo(0, -list.scrollHeight));
    const first = (await elif.boxOf('Merhaba 1')).y;
    // The copies keep Mert as the sender. Each needs its own id to count as a separate message.
    const newMessages = Array.from({ length: 40 }, (_, i) => ({
      ...thread.messages.at(-1)!,
      id: `n${i}`,
      text: `Hey ${i}`,
    }));
    thread.messages = [...thread.messages, ...newMessages];
    await elif.see('Hey 39');
    if ((await topOf('Merhaba 1')) !== first) throw new Error('The new messages moved the list');
    await write(elif, 'Buradayım');
    // The row may exist outside the visible part of the list, so its position is checked and not
    // just its presence.
    await until('the sent message is visible', async () => (await topOf('Buradayım')) < 600);
  },

  'blocking a player in a chat confirms it and returns to the list, where the chat is gone': async (world) => {
    const elif = await world.newMember('Elif Yıldız');
    const { elif: elifsAccount, mert: mertsAccount } = createChat(world);
    await openChat(elif, 'Mert Kaya');
    await elif.tap('Sohbet menüsü');
    await elif.tap('Engelle');
    await elif.see('Bu kişiyi engelle');
    // The confirmation is visible only for a moment.
    await Promise.all([elif.see('Engellendi'), elif.tap('Engelle')]);
    await elif.see('Mesajlar');
    await elif.seeNo('Mert Kaya');
    await until('the service has saved the block', () => elifsAccount.blocked.includes(mertsAccount.id));
  },
  'blocking a player on one phone takes effect on the other one too': async (world) => {
    const phones = [await world.newMember('Elif Yıldız'), await world.newMember('Elif Yıldız')];
    createChat(world);
    for (const phone of phones) await openChat(phone, 'Mert Kaya');
    await phones[0].tap('Sohbet menüsü');
    await phones[0].tap('Engelle');
    await phones[0].see('Bu kişiyi engelle');
    await phones[0].tap('Engelle');
    // Nobody touches the second phone after its chat is open, so the block has to reach it by
    // itself.
    await phones[1].see('Bu kişiyi engelledin');
  },
};
