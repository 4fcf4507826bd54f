import { Text, View } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import type { TableChatMessage } from '../../core/service/api';
import { fakeService } from '../../core/service/fakeService';
import { CHAT_POLL_MS } from '../../table/match/tableChat';
import { ChatPlace } from './ChatPanel';
import { useChatPanel, useSocialChat } from './socialChat';

const NOBODY: [] = [];
let chat!: ReturnType<typeof useSocialChat>;

function Panel({ visible = false }) {
  chat = useSocialChat('masa', NOBODY, visible);
  return null;
}

test('only what others write while the panel is closed counts as unread', async () => {
  jest.useFakeTimers();
  const messages: TableChatMessage[] = [];
  const answer = { json: { messages } };
  fakeService({ 'GET /v1/tables/masa/chat': answer, 'POST /v1/tables/masa/chat': { json: {} } });
  /** A line arrives; the phone learns of it. */
  const say = async (id: string, name: string, text: string) => {
    messages.push({ id, userId: name, name, text, mine: name === 'Ben' });
    await act(async () => jest.advanceTimersByTimeAsync(CHAT_POLL_MS));
  };
  let page!: ReactTestRenderer;
  await act(async () => {
    page = create(<Panel />);
  });
  const show = (visible: boolean) => act(async () => page.update(<Panel visible={visible} />));

  // Nobody had said a word when the table opened.
  await say('1', 'Ali', 'Selam');
  expect(chat.unread).toBe(1);
  await show(true);
  expect(chat.unread).toBe(0);
  await act(async () => chat.write('Hoş geldin'));
  await show(false);
  await say('2', 'Ben', 'Hoş geldin');
  expect(chat.unread).toBe(0);
  await say('3', 'Ali', 'Hoş bulduk');
  expect(chat.unread).toBe(1);
  await act(async () => page.unmount());
  jest.useRealTimers();
});

let panel!: ReturnType<typeof useChatPanel>;
function Upright({ sight, typing = false }: { sight?: string; typing?: boolean }) {
  panel = useChatPanel(true, sight, typing);
  return (
    <ChatPlace open={panel.chatOpen} gaveWay={panel.gaveWay} style={{}}>
      <Text>chat</Text>
    </ChatPlace>
  );
}

test('the chat makes way while its player has a seat to choose, unless they write or want it back', async () => {
  let page!: ReactTestRenderer;
  await act(async () => {
    page = create(<Upright />);
  });
  const isOpenAt = async (phase: { sight?: string; typing?: boolean }) => {
    await act(async () => page.update(<Upright {...phase} />));
    return panel.chatOpen;
  };
  expect(await isOpenAt({ typing: true })).toBe(true);
  expect(await isOpenAt({ typing: true, sight: 'vote' })).toBe(true);
  expect(await isOpenAt({ sight: 'vote' })).toBe(false);
  await act(async () => panel.toggleChat());
  expect(await isOpenAt({ sight: 'vote' })).toBe(true);
  await act(async () => panel.giveWay());
  expect(await isOpenAt({ sight: 'vote' })).toBe(false);
  await act(async () => panel.toggleChat());
  expect(await isOpenAt({ sight: 'vote' })).toBe(true);
  // Wanted back in the vote, it would lie over whom one has to choose by night.
  expect(await isOpenAt({ sight: 'reveal' })).toBe(false);
  expect(await isOpenAt({ sight: 'night' })).toBe(false);
  await act(async () => panel.toggleChat());
  expect(await isOpenAt({})).toBe(true);
  expect(panel.wasOpened).toBe(true);
  expect(await isOpenAt({ sight: 'vote' })).toBe(false);
  expect(await isOpenAt({})).toBe(true);
  // It has come back by itself: nobody who listens is taken there.
  expect(panel.wasOpened).toBe(false);
  await act(async () => panel.closeChat());
  expect(await isOpenAt({})).toBe(false);
  await act(async () => page.unmount());
});

test('a tap that was to open the chat leaves it open when it has just come back by itself', async () => {
  jest.useFakeTimers();
  let page!: ReactTestRenderer;
  await act(async () => {
    page = create(<Upright sight="vote" />);
  });
  const isOpenAfterTap = async (waitMs: number) => {
    await act(async () => jest.advanceTimersByTime(waitMs));
    await act(async () => panel.toggleChat());
    return panel.chatOpen;
  };
  await act(async () => page.update(<Upright />));
  expect(await isOpenAfterTap(500)).toBe(true);
  expect(await isOpenAfterTap(400)).toBe(false);
  // Whoever has opened it may close it at once.
  expect(await isOpenAfterTap(0)).toBe(true);
  expect(await isOpenAfterTap(0)).toBe(false);
  await act(async () => page.unmount());
  jest.useRealTimers();
});

test('a tap that was meant for the chat chooses nobody when it has just made way', async () => {
  jest.useFakeTimers();
  let page!: ReactTestRenderer;
  await act(async () => {
    page = create(<Upright />);
  });
  const shield = () => page.root.findAllByType(View).find(({ props }) => props.onStartShouldSetResponder?.());
  expect(shield()).toBeUndefined();
  await act(async () => page.update(<Upright sight="vote" />));
  await act(async () => jest.advanceTimersByTime(200));
  // Whoever taps on means the players.
  await act(async () => shield()!.props.onResponderGrant());
  await act(async () => jest.advanceTimersByTime(300));
  expect(shield()).toBeUndefined();
  await act(async () => page.unmount());
  jest.useRealTimers();
});
