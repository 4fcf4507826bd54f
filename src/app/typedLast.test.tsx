/*
 * Checks that text inputs across the app send what was typed last, even if the tap handler comes
 * from an earlier render. Each case mounts one input, takes its handlers once, and calls them in a
 * row without a render in between. Whatever way a message leaves, through a prop, the store or the
 * lobby feed, it ends up in the shared mock `sent`, so one assertion fits all cases.
 */
import type { ReactElement } from 'react';
import { TextInput } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { fakeSignIn, fakeTable } from '../core/service/fakePlayer';
import { installFakeService } from '../core/service/fakeService';
import { useAppStore } from '../core/store';
import { CizGuessBar } from '../games/ciz/GuessBar';
import { ChatPanel } from '../games/social/ChatPanel';
import { LIGHT_TONE } from '../games/social/tones';
import { ChatPopover } from '../games/tilekit/ChatBar';
import { SupportChat } from '../settings/SupportChat';
import { Composer } from '../social/chat/Composer';
import { PasswordDialog } from '../table/joining/PasswordDialog';
import { InputBar } from '../table/lobby/LobbyChat';
import type { LobbyControls } from '../table/lobby/lobbyControls';
import { lookOf } from '../table/lobby/lobbyLooks';
import { useLobbySession } from '../table/lobbySession';
import { TableChatInput } from '../table/match/TableChatInput';

const sent = jest.fn((_message: string) => true);
const doNothing = () => {};
const frame = { x: 0, y: 0, w: 300, h: 50 };
const lobby = { tableId: 't1', keyboardH: 0 } as LobbyControls;
const fees = { photoFee: 0, messageFee: 0, hasGifts: false, onPhoto: doNothing, onGifts: doNothing };

let page: ReactTestRenderer;
const field = () => page.root.findByType(TextInput).props;
/**
 * Takes the first match in tree order, since a component may pass the same props down to its
 * children. Throws if nothing matches.
 */
const button = (name: RegExp) =>
  page.root.findAll(({ props }) => props.onPress && name.test(props.accessibilityLabel ?? props.title))[0].props;

beforeEach(() => {
  // Forgets the calls of the previous case but keeps the implementation of `sent`, which still
  // returns true.
  jest.clearAllMocks();
  installFakeService({});
  fakeSignIn({ id: 'ben', name: 'Ben' });
  useAppStore.setState({
    lobbyTable: fakeTable({ id: 't1' }),
    ensureThread: () => ({}) as never,
    sendMessage: (_to, message) => void sent(message),
  });
});
// Lobby lines carry the name of the signed-in player, so "Ben: elma" is recorded as "elma".
useLobbySession.subscribe(({ feed }) => sent(feed[0].text.replace('Ben: ', '')));

// A phone may report the last typed letter and the tap on the button together, before React has rendered the new text.
test.each<[string, () => ReactElement, left?: string]>([
  [
    'a guess in Çiz Bil',
    () => (
      <CizGuessBar
        mode={{ kind: 'guess' }}
        voice="none"
        onMic={doNothing}
        onSend={async (message) => sent(message)}
        notice={null}
      />
    ),
  ],
  ['a chat during a round', () => <ChatPanel tone={LIGHT_TONE} lines={[]} draft={{ current: '' }} onSend={sent} />],
  [
    'a chat at a card table',
    () => <TableChatInput open top={0} draft={{ current: '' }} onSend={sent} onClose={doNothing} />,
  ],
  [
    'a chat at a tile table',
    () => <ChatPopover frame={frame} draft={{ current: '' }} onSay={sent} onClose={doNothing} />,
  ],
  ['a lobby chat', () => <InputBar c={lobby} look={lookOf('pisti')} bottom={0} />],
  ['a private chat', () => <Composer {...fees} playerId="ben" peerId="can" isUntouched={false} onSend={sent} />],
  [
    'a support chat',
    () => (
      <SupportChat
        messages={[]}
        isLoaded
        requireAuth={(act) => {
          // This `act` is the callback parameter, not the test renderer's function.
          act?.();
          return true;
        }}
      />
    ),
  ],
  ["a table's password", () => <PasswordDialog onCancel={doNothing} onJoin={sent} />, 'elmam'],
])('sends the latest text of %s, and keeps what is typed after that', async (_what, shown, left = 'm') => {
  await act(async () => {
    page = create(shown());
  });
  // These stay the handlers of the empty field, because nothing below reads them again after
  // typing.
  const { onChangeText } = field();
  const { onPress, disabled } = button(/^(Tahmini gönder|Gönder|Katıl)$/);
  await act(async () => {
    onChangeText('elm');
    onChangeText('elma');
    // A button that is disabled while the field is empty sends nothing here, so its case fails
    // below.
    if (!disabled) onPress();
    onChangeText('elmam');
  });
  // Sending "elma" must take just that part out of "elmam", which leaves "m". The password dialog
  // keeps all of "elmam".
  expect([sent.mock.calls, field().value]).toEqual([[['elma']], left]);
  await act(async () => page.unmount());
});
