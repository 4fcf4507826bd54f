/*
 * Checks the chat's two hooks through tiny components that hand each render's result to a variable
 * outside. `Panel` runs `useSocialChat` against a fake service, where messages arrive only when
 * the poll's time passes. `PortraitTable` runs `useChatPanel` together with `ChatOverlay`, and its
 * props play the phases of a match. Tests with time limits use fake timers and return to real ones
 * at the end. Every change goes through `act`, so the variables hold the latest result when they
 * are read.
 */
import { Text, View } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import type { TableChatMessage } from '../../core/service/api';
import { installFakeService } from '../../core/service/fakeService';
import { TABLE_CHAT_POLL_MS } from '../../table/match/tableChat';
import { ChatOverlay } from './ChatPanel';
import { useChatPanel, useSocialChat } from './socialChat';

/**
 * One array for all renders, so the hook doesn't get a new one each time.
 */
const NOBODY: [] = [];
let chat!: ReturnType<typeof useSocialChat>;

function Panel({ visible = false }) {
  chat = useSocialChat('masa', NOBODY, visible);
  return null;
}

test('counts as unread only what others write while the panel is closed', async () => {
  jest.useFakeTimers();
  // `answer` holds this same array, so a message that `say` pushes belongs to the answer from then
  // on.
  const messages: TableChatMessage[] = [];
  const answer = { json: { messages } };
  // The reply to a sent message is empty. The player's own message therefore has to arrive through
  // the poll, as `say('2', …)` does below.
  installFakeService({ 'GET /v1/tables/masa/chat': answer, 'POST /v1/tables/masa/chat': { json: {} } });
  /** Adds a message and waits until the phone has received it. */
  const say = async (id: string, name: string, text: string) => {
    messages.push({ id, userId: name, name, text, mine: name === 'Ben' });
    await act(async () => jest.advanceTimersByTimeAsync(TABLE_CHAT_POLL_MS));
  };
  let page!: ReactTestRenderer;
  await act(async () => {
    page = create(<Panel />);
  });
  const show = (visible: boolean) => act(async () => page.update(<Panel visible={visible} />));

  // The chat was empty when the table opened.
  await say('1', 'Ali', 'Selam');
  expect(chat.unread).toBe(1);
  await show(true);
  expect(chat.unread).toBe(0);
  await act(async () => chat.write('Hoş geldin'));
  await show(false);
  // The name "Ben" sets `mine`, so this message must not count even though the panel is closed.
  await say('2', 'Ben', 'Hoş geldin');
  expect(chat.unread).toBe(0);
  await say('3', 'Ali', 'Hoş bulduk');
  expect(chat.unread).toBe(1);
  await act(async () => page.unmount());
  jest.useRealTimers();
});

/**
 * Replaced with each render. Read it again after each step, or a test would see an old state.
 */
let panel!: ReturnType<typeof useChatPanel>;
function PortraitTable({ sight, typing = false }: { sight?: string; typing?: boolean }) {
  panel = useChatPanel(true, sight, typing);
  return (
    <ChatOverlay open={panel.chatOpen} gaveWay={panel.gaveWay} style={{}}>
      <Text>chat</Text>
    </ChatOverlay>
  );
}

test('the chat makes way when its player has to choose a seat, unless they are writing or want it back', async () => {
  let page!: ReactTestRenderer;
  await act(async () => {
    page = create(<PortraitTable />);
  });
  // Each call sets the whole phase: what it leaves out is unset again, so `{}` means that there is
  // nothing to see and nobody is typing.
  const isOpenAt = async (phase: { sight?: string; typing?: boolean }) => {
    await act(async () => page.update(<PortraitTable {...phase} />));
    return panel.chatOpen;
  };
  expect(await isOpenAt({ typing: true })).toBe(true);
  expect(await isOpenAt({ typing: true, sight: 'vote' })).toBe(true);
  // The vote is still the same one, but the player has stopped typing, so the chat makes way only
  // now.
  expect(await isOpenAt({ sight: 'vote' })).toBe(false);
  await act(async () => panel.toggleChat());
  expect(await isOpenAt({ sight: 'vote' })).toBe(true);
  await act(async () => panel.giveWay());
  expect(await isOpenAt({ sight: 'vote' })).toBe(false);
  await act(async () => panel.toggleChat());
  expect(await isOpenAt({ sight: 'vote' })).toBe(true);
  // The reopened chat stays open only during the vote. At night, it would cover the seats from which the player has to
  // choose.
  expect(await isOpenAt({ sight: 'reveal' })).toBe(false);
  expect(await isOpenAt({ sight: 'night' })).toBe(false);
  await act(async () => panel.toggleChat());
  expect(await isOpenAt({})).toBe(true);
  // The player opened the chat at night and it has stayed open since, so this still counts as
  // their own doing.
  expect(panel.wasOpened).toBe(true);
  expect(await isOpenAt({ sight: 'vote' })).toBe(false);
  expect(await isOpenAt({})).toBe(true);
  // The chat has reopened automatically, so a screen reader doesn't move there.
  expect(panel.wasOpened).toBe(false);
  // Unlike a chat that has made way, one that the player closes stays closed in the next phase.
  await act(async () => panel.closeChat());
  expect(await isOpenAt({})).toBe(false);
  await act(async () => page.unmount());
});

test("a tap meant to open the chat doesn't close it if it has just reopened automatically", async () => {
  jest.useFakeTimers();
  let page!: ReactTestRenderer;
  await act(async () => {
    page = create(<PortraitTable sight="vote" />);
  });
  const isOpenAfterTap = async (waitMs: number) => {
    await act(async () => jest.advanceTimersByTime(waitMs));
    await act(async () => panel.toggleChat());
    return panel.chatOpen;
  };
  // The end of the vote reopens the chat, and the time for the taps below starts here.
  await act(async () => page.update(<PortraitTable />));
  // This tap comes 500 ms after the reopening and changes nothing. The next one comes after 900 ms
  // and closes the chat.
  expect(await isOpenAfterTap(500)).toBe(true);
  expect(await isOpenAfterTap(400)).toBe(false);
  // A player who has opened the chat may close it immediately.
  expect(await isOpenAfterTap(0)).toBe(true);
  expect(await isOpenAfterTap(0)).toBe(false);
  await act(async () => page.unmount());
  jest.useRealTimers();
});

test('a tap meant for the chat picks nobody if the chat has just made way', async () => {
  jest.useFakeTimers();
  let page!: ReactTestRenderer;
  await act(async () => {
    page = create(<PortraitTable />);
  });
  // Finds the shield by what it does: it is the view that claims a touch as soon as it starts. It
  // is searched for anew on each call, because it comes and goes.
  const shield = () => page.root.findAllByType(View).find(({ props }) => props.onStartShouldSetResponder?.());
  expect(shield()).toBeUndefined();
  await act(async () => page.update(<PortraitTable sight="vote" />));
  await act(async () => jest.advanceTimersByTime(200));
  // The shield ignores this tap and disappears soon after it. A player who keeps tapping means the seats.
  await act(async () => shield()!.props.onResponderGrant());
  await act(async () => jest.advanceTimersByTime(300));
  expect(shield()).toBeUndefined();
  await act(async () => page.unmount());
  jest.useRealTimers();
});
