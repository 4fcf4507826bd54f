import { useCallback, useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { UncheckedRecord } from '../core/lookup';
import type { RootStackParamList } from '../core/routes';
import { api } from '../core/service/api';
import { poll } from '../core/service/polling';
import { useAppStore } from '../core/store';
import { SUPPORT_THREAD_ID, SUPPORT_USER_ID } from '../core/store/builtIns';
import { HeaderTextButton, PageHeader, type PageHeaderNavigationProp } from '../ui/PageHeader';
import { useRequireAuth } from '../ui/requireAuth';
import { colors } from '../ui/theme';
import { useLatest } from '../ui/useLatest';
import { SupportChat } from './SupportChat';
import { SupportForm, useTicketForm } from './SupportForm';

/** Milliseconds between attempts to load the conversation. */
const RETRY_MS = 3000;

interface SupportNavigation extends PageHeaderNavigationProp {
  navigate(route: 'Main' | 'LoginSheet'): void;
  setParams(params: RootStackParamList['Support']): void;
}

/** Connects the player with the support desk. A ticket starts a conversation, in which the replies appear. */
export function SupportScreen({ navigation }: { navigation: SupportNavigation }) {
  const requireAuth = useRequireAuth(navigation);
  const [mode, setMode] = useState<'form' | 'chat'>('form');
  const openChat = useCallback(() => setMode('chat'), []);
  const form = useTicketForm(requireAuth, openChat);
  const isWriting = mode === 'form' && form.isWriting;
  const { messages, isLoaded } = useSupportChat(requireAuth, isWriting, openChat, form.forgetSent);
  useEffect(() => navigation.setParams({ isWriting }), [navigation, isWriting]);

  return (
    <View style={styles.screen}>
      <PageHeader title="Destek Talebi" subtitle="Panele düşer · yanıt burada" navigation={navigation}>
        {mode === 'chat' ? (
          <HeaderTextButton title="+ Yeni" label="Yeni talep" onPress={() => setMode('form')} />
        ) : null}
      </PageHeader>
      {mode === 'form' ? (
        <SupportForm form={form} onChat={messages.length > 0 ? openChat : undefined} />
      ) : (
        <SupportChat messages={messages} isLoaded={isLoaded} requireAuth={requireAuth} />
      )}
    </View>
  );
}

/** Follows the conversation with the support desk and opens it, unless the player is writing a new ticket. */
function useSupportChat(
  requireAuth: (action?: () => void) => boolean,
  isWriting: boolean,
  openChat: () => void,
  onTickets: (tickets?: UncheckedRecord[]) => void,
) {
  const thread = useAppStore(({ threads }) =>
    threads.find(({ id, user }) => id === SUPPORT_THREAD_ID || user.id === SUPPORT_USER_ID),
  );
  const isWritingNow = useRef(isWriting);
  isWritingNow.current = isWriting;
  const latestOnTickets = useLatest(onTickets);
  const isOpened = useRef(false);

  useEffect(() => {
    let isWanted = true;
    const open = () => {
      if (isOpened.current) return;
      isOpened.current = true;
      useAppStore.getState().ensureThread(SUPPORT_USER_ID);
      api.supportTickets().then(
        ({ tickets }) => {
          if (isWanted) latestOnTickets.current(tickets);
          const hasActiveTicket = tickets?.some(({ status }) => status === 'open' || status === 'answered');
          if (isWanted && hasActiveTicket && !isWritingNow.current) openChat();
        },
        () => undefined,
      );
    };
    requireAuth(open);
    return () => {
      isWanted = false;
    };
  }, [requireAuth, openChat, latestOnTickets]);

  // A new conversation can't be loaded until the service knows it. Loading messages marks them as read, so don't load
  // any while the player is writing a ticket.
  const id = thread?.keepLocal || isWriting ? undefined : thread?.id;
  const [isLoaded, setLoaded] = useState(false);
  useEffect(() => {
    if (!id || isLoaded) return;
    return poll(async () => {
      if (await useAppStore.getState().loadThreadMessages(id)) setLoaded(true);
    }, RETRY_MS).stop;
  }, [id, isLoaded]);
  // A new reply first raises the number of unread messages. Its text still has to be loaded.
  const hasUnread = (thread?.unread ?? 0) > 0;
  useEffect(() => {
    if (id && hasUnread) void useAppStore.getState().loadThreadMessages(id);
  }, [id, hasUnread]);

  const count = thread?.messages.length ?? 0;
  useEffect(() => {
    if (count > 0 && !isWritingNow.current) openChat();
  }, [count, openChat]);

  return { messages: thread?.messages ?? NO_MESSAGES, isLoaded };
}

const NO_MESSAGES: never[] = [];

const styles = StyleSheet.create({ screen: { flex: 1, backgroundColor: colors.bg } });
