import { useCallback, useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { Loose } from '../core/lookup';
import type { RootStackParamList } from '../core/routes';
import { api } from '../core/service/api';
import { poll } from '../core/service/polling';
import { useAppStore } from '../core/store';
import { SUPPORT_THREAD_ID, SUPPORT_USER_ID } from '../core/store/builtIns';
import { HeaderAction, PageHeader, type PageNavigation } from '../ui/PageHeader';
import { useRequireAuth } from '../ui/requireAuth';
import { colors } from '../ui/theme';
import { useLatest } from '../ui/useLatest';
import { SupportChat } from './SupportChat';
import { SupportForm, useTicketForm } from './SupportForm';

/** The pause before a conversation that did not come is asked for again. */
const AGAIN_MS = 3000;

interface SupportNavigation extends PageNavigation {
  navigate(route: 'Main' | 'LoginSheet'): void;
  setParams(params: RootStackParamList['Support']): void;
}

/** The way to the support desk: a ticket opens the conversation, and the answers come back into it. */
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
        {mode === 'chat' ? <HeaderAction title="+ Yeni" label="Yeni talep" onPress={() => setMode('form')} /> : null}
      </PageHeader>
      {mode === 'form' ? (
        <SupportForm form={form} onChat={messages.length > 0 ? openChat : undefined} />
      ) : (
        <SupportChat messages={messages} isLoaded={isLoaded} requireAuth={requireAuth} />
      )}
    </View>
  );
}

/** Follows the conversation with the desk and shows it, unless the player is in the middle of a new ticket. */
function useSupportChat(
  requireAuth: (action?: () => void) => boolean,
  isWriting: boolean,
  openChat: () => void,
  onTickets: (tickets?: Loose[]) => void,
) {
  const thread = useAppStore(({ threads }) =>
    threads.find(({ id, user }) => id === SUPPORT_THREAD_ID || user.id === SUPPORT_USER_ID),
  );
  const writing = useRef(isWriting);
  writing.current = isWriting;
  const takeTickets = useLatest(onTickets);
  const isOpened = useRef(false);

  useEffect(() => {
    let isWanted = true;
    const open = () => {
      if (isOpened.current) return;
      isOpened.current = true;
      useAppStore.getState().ensureThread(SUPPORT_USER_ID);
      api.supportTickets().then(
        ({ tickets }) => {
          if (isWanted) takeTickets.current(tickets);
          const isUnderWay = tickets?.some(({ status }) => status === 'open' || status === 'answered');
          if (isWanted && isUnderWay && !writing.current) openChat();
        },
        () => undefined,
      );
    };
    requireAuth(open);
    return () => {
      isWanted = false;
    };
  }, [requireAuth, openChat, takeTickets]);

  // One that was opened just now is loaded once the service has named it. What is loaded counts as read.
  const id = thread?.keepLocal || isWriting ? undefined : thread?.id;
  const [isLoaded, setLoaded] = useState(false);
  useEffect(() => {
    if (!id || isLoaded) return;
    return poll(async () => {
      if (await useAppStore.getState().loadThreadMessages(id)) setLoaded(true);
    }, AGAIN_MS).stop;
  }, [id, isLoaded]);
  // An answer of the desk shows first as an unread message, whose text has still to be fetched.
  const hasNews = (thread?.unread ?? 0) > 0;
  useEffect(() => {
    if (id && hasNews) void useAppStore.getState().loadThreadMessages(id);
  }, [id, hasNews]);

  const count = thread?.messages.length ?? 0;
  useEffect(() => {
    if (count > 0 && !writing.current) openChat();
  }, [count, openChat]);

  return { messages: thread?.messages ?? NO_MESSAGES, isLoaded };
}

const NO_MESSAGES: never[] = [];

const styles = StyleSheet.create({ screen: { flex: 1, backgroundColor: colors.bg } });
