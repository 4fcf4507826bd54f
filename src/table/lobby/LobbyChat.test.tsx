/*
 * Mounts a `ChatCard`, feeds it lines through the lobby session's store, and checks which of them
 * end up in a polite live region. The session is reset first, because the store is shared and
 * would otherwise bring in older lines.
 */
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { appendFeed, type LobbyFeedItem, resetLobbySession, useLobbySession } from '../lobbySession';
import { ChatCard } from './LobbyChat';
import type { LobbyControls } from './lobbyControls';
import { lookOf } from './lobbyLooks';

const said = (id: string, text: string): LobbyFeedItem => ({ id, serverId: id, text });

test('a screen reader says what others write from now on, and nothing else', async () => {
  resetLobbySession('masa');
  let page!: ReactTestRenderer;
  const card = <ChatCard c={{} as LobbyControls} look={lookOf('pisti')} mic={{ on: false }} />;
  await act(async () => {
    page = create(card);
  });
  const come = (line: LobbyFeedItem) =>
    act(async () => useLobbySession.setState(({ feed }) => ({ feed: appendFeed(feed, [line]), isCaughtUp: true })));
  // Collects the text of the live regions. Checking for a string `type` keeps host elements only;
  // a component that passes the prop down would otherwise count twice.
  const aloud = () =>
    page.root
      .findAll(({ type, props }) => typeof type === 'string' && props.accessibilityLiveRegion === 'polite')
      .map((region) => region.findAllByType('Text' as never).map(({ props }) => [props.children].flat().join('')));
  await come(said('1', 'Ali: hadi'));
  await come({ id: 'join-2', text: 'Can oyuna katıldı' });
  await come({ id: 'msg-3', text: 'Ben: selam' });
  expect(aloud()).toEqual([]);
  await come(said('4', 'Ali: hoş geldin'));
  expect(JSON.stringify(aloud())).toContain('hoş geldin');
  expect(aloud()).toHaveLength(1);
  await act(async () => page.unmount());
});
