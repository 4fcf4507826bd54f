/*
 * Runs `useChatFx` in a component that draws nothing, and checks which gift bubbles are hidden,
 * which gift is animated and where it lands. Each render stores the hook's result in `fx` and the
 * hidden ids in `heldIds`. Each test shows an empty list first, because the first list a chat gets
 * never counts as new.
 */
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import type { ChatMessage } from '../../core/store/records';
import { findGift } from '../../table/gifts/gifts';
import { useChatFx } from './useChatFx';

type Fx = ReturnType<typeof useChatFx>;

/**
 * The hook finds the gift by this text, so `text` has to be the name of a real gift.
 */
const gift = (id: string, text: string, more: Partial<ChatMessage> = {}): ChatMessage => ({
  id,
  senderId: 'u2',
  text: `${text} hediyesi gönderildi`,
  createdAt: '2026',
  type: 'gift',
  read: false,
  ...more,
});
const ROSE = gift('1', 'Gül');
const TEA = gift('2', 'Çay');
const GEOMETRY = { listPad: 16, padX: 14, padY: 10, below: 16 };

let fx: Fx;
/** Ids of the messages held back in each render: a bubble must not flash up before its gift. */
let heldIds: string[][];
let chat: ReactTestRenderer;

function Chat({ messages, reduced, scope }: { messages: ChatMessage[]; reduced?: boolean; scope?: string }) {
  fx = useChatFx({
    messages,
    ready: true,
    reduced: reduced === true,
    scope: scope ?? 'c:1',
    peerName: 'Ayşe',
    geometry: GEOMETRY,
  });
  // Recorded during rendering, not in an effect, to catch the state of renders that are replaced
  // at once.
  heldIds.push(messages.filter(fx.isHeld).map(({ id }) => id));
  return null;
}

/**
 * `act` also runs the effects and the renders they cause, so one call can add several entries to
 * `heldIds`.
 */
const show = (messages: ChatMessage[], more: { reduced?: boolean; scope?: string } = {}) =>
  act(async () => {
    const element = <Chat messages={messages} {...more} />;
    if (chat) chat.update(element);
    else chat = create(element);
  });

// Without a renderer, the next `show` creates a new one, and the hook starts with empty notes.
beforeEach(() => {
  heldIds = [];
  chat = undefined as unknown as ReactTestRenderer;
});

test('of two gifts that arrive together, only the newer one is animated, and its bubble waits', async () => {
  await show([]);
  await show([ROSE, TEA]);
  // `slice(1)` skips the empty list. The first render with gifts holds both back, then the effect
  // picks the newer one and releases '1'.
  expect(heldIds.slice(1)).toEqual([['1', '2'], ['2']]);
  expect(fx.hero).toMatchObject({ incoming: true, title: 'Çay', sub: 'Ayşe gönderdi' });
  await act(async () => fx.letHeroGo(fx.hero!.key));
  expect(fx.isHeld(TEA)).toBe(false);
});

test("the service's copy of a gift stays hidden during the animation, and the gift lands on it", async () => {
  await show([]);
  await act(async () => fx.launchGift(findGift('rose')!, ROSE.text));
  // The text equals the launched one, which is how the hook recognises the message it waits for.
  const own = { ...ROSE, id: 'msg-1', senderId: 'me' };
  await show([own]);
  fx.trackBubble('msg-1', { x: 0, y: 0, width: 200, height: 70 });
  fx.onListLayout({ x: 0, y: 60, width: 360, height: 500 });
  const copy = { ...own, id: '7', shownAs: 'msg-1' };
  await show([copy]);
  expect(fx.isHeld(copy)).toBe(true);
  // From the list's right edge: 360 - 16 - 200 + 14 + 24 = 182. From its bottom edge: 560 - 16 -
  // 70 + 10 + 24 = 508. The 24 is half the gift's icon.
  expect(fx.heroTarget(false)).toEqual({ x: 360 - 16 - 200 + 14 + 24, y: 560 - 16 - 70 + 10 + 24 });
  // In a wide window, the messages are in a centred column.
  fx.onListLayout({ x: 0, y: 60, width: 1040, height: 500 });
  // 840 is the right edge of the column, which leaves 200 points free on either side of the 1040.
  expect(fx.heroTarget(false)?.x).toBe(840 - 16 - 200 + 14 + 24);
  await act(async () => fx.endHero(fx.hero!.key));
  expect([fx.isHeld(copy), fx.hero]).toEqual([false, null]);
});

test("old gifts aren't animated when a chat gets its id from the service", async () => {
  await show([], { scope: 'th-u2' });
  // The new scope clears the known keys, so the rose belongs to a first list again.
  await show([ROSE], { scope: 'c:1' });
  expect([fx.hero, fx.isHeld(ROSE)]).toEqual([null, false]);
});

test('gifts appear without an animation if decorative motion is off', async () => {
  await show([], { reduced: true });
  await show([ROSE], { reduced: true });
  await act(async () => fx.launchGift(findGift('tea')!, TEA.text));
  expect([fx.hero, fx.cost, fx.isHeld(ROSE)]).toEqual([null, null, false]);
});
