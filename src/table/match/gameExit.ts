import { CommonActions, type NavigationProp, type NavigationState, useNavigation } from '@react-navigation/native';
import type { NativeStackNavigationProp } from '@react-navigation/native-stack';
import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { type AlertButton, AppAlert } from '../../core/alert';
import { GAMES, normalizeGameKey } from '../../core/catalog';
import { navigationRef } from '../../core/navigation';
import type { RootStackParamList } from '../../core/routes';
import { getAccessToken } from '../../core/service/http';
import { useAppStore } from '../../core/store';
import { isMatchRunning, isServerTable } from '../../core/store/tableGame';
import { leaveWarning } from '../../core/store/tables/leaveWarning';

type Navigation = Pick<NavigationProp<RootStackParamList>, 'dispatch'>;

export const rootStack = () => (navigationRef.isReady() ? navigationRef.getRootState() : undefined);

/**
 * Puts these screens in place of all that the stack holds, the last one in front. It stays the same stack: at a new one a
 * browser takes no steps back, and its button leads to the screens that are gone.
 */
export function showOnly(stack: NavigationState, routes: { name: string; key?: string; state?: object }[]) {
  const state = { ...stack, index: routes.length - 1, routes } as NavigationState;
  return { ...CommonActions.reset(state), target: stack.key };
}

/** Leads to the first tab. What the player had chosen there, and on the other tabs, stays. */
const resetToTabs = (navigation: Navigation) =>
  navigation.dispatch((stack) => {
    const tabs = stack.routes.find(({ name }) => name === 'Main');
    const state = tabs?.state && { routes: tabs.state.routes, index: 0 };
    return showOnly(stack, [{ ...tabs, name: 'Main', state }]);
  });

/** Leads to the lobby. The tabs below it stay as the player left them, and so does a lobby that is there already. */
export function resetToLobby(navigation: Navigation): void {
  navigation.dispatch((stack) => {
    const route = (wanted: 'Main' | 'Lobby') => stack.routes.find(({ name }) => name === wanted) ?? { name: wanted };
    return showOnly(stack, [route('Main'), route('Lobby')]);
  });
}

/** Takes the lobby's screen away, from under others too. They stay, and so do the tabs. */
export function leaveLobbyScreen(): void {
  const stack = rootStack();
  const others = stack?.routes.filter(({ name }) => name !== 'Lobby') ?? [];
  if (stack && others.length < stack.routes.length) navigationRef.dispatch(showOnly(stack, others));
}

/** Puts the question whether a running match is to be given up. What it gives back takes the question away again. */
export type AskToLeave = (question: { title: string; message: string; giveUp: () => void }) => () => void;

export const askInDialog: AskToLeave = ({ title, message, giveUp }) => {
  const question = new AbortController();
  const buttons: AlertButton[] = [
    { text: 'Kal', style: 'cancel' },
    { text: 'Ayrıl', style: 'destructive', onPress: giveUp },
  ];
  AppAlert.alert(title, message, buttons, { signal: question.signal });
  return () => question.abort();
};

const isRunning = () => isMatchRunning(useAppStore.getState().game);

/**
 * The ways off a table, whatever is played there. While `leaving` is on, the screen is to draw nothing of it. A table with a
 * dialog of its own gives `ask`, always the same function. With `backLeaves` the back button gives the seat up once the match
 * is over; otherwise its results wait behind the pill.
 */
export function useGameExit(ask: AskToLeave = askInDialog, backLeaves = false) {
  const navigation = useNavigation<NativeStackNavigationProp<RootStackParamList>>();
  const [leaving, setLeaving] = useState(false);
  /** Known before the next drawing: the navigator asks at once whether the screen may go. */
  const mayGo = useRef(false);
  const forgetQuestion = useRef(() => {});

  const minimize = useCallback(() => {
    mayGo.current = true;
    // Back to the tabs that are there. A second set of them would lie over a table that goes on asking the service.
    navigation.popTo('Main');
    mayGo.current = false;
  }, [navigation]);

  useEffect(
    () =>
      navigation.addListener('beforeRemove', (event) => {
        if (mayGo.current) return;
        const { game, leaveGame } = useAppStore.getState();
        if (isRunning()) {
          event.preventDefault();
          minimize();
        } else if (backLeaves && game?.matchOver) {
          setLeaving(true);
          leaveGame();
        }
      }),
    [navigation, minimize, backLeaves],
  );

  // The question is about this match. Over the next lobby its answer would cost a seat there.
  useEffect(() => {
    const stopWatching = useAppStore.subscribe(() => {
      if (!isRunning()) forgetQuestion.current();
    });
    return () => {
      stopWatching();
      forgetQuestion.current();
    };
  }, []);

  const actions = useMemo(() => {
    const goOut = () => {
      mayGo.current = true;
      setLeaving(true);
    };
    const goHome = (abandon: boolean) => {
      goOut();
      resetToTabs(navigation);
      useAppStore.getState().leaveGame({ abandon });
    };
    const close = () => goHome(false);
    const leave = () => {
      if (!isRunning()) return close();
      const { appSettings, game } = useAppStore.getState();
      const costs = Boolean(getAccessToken()) && isServerTable(game?.tableId);
      forgetQuestion.current();
      forgetQuestion.current = ask({
        title: 'Masadan ayrılıyor musun?',
        message: leaveWarning(appSettings, game?.stake ?? 0, costs, GAMES[normalizeGameKey(game?.gameType)].voice),
        // The match may have ended a moment before the tap.
        giveUp: () => goHome(isRunning()),
      });
    };
    const backToLobby = async () => {
      if (mayGo.current) return;
      goOut();
      const isReady = await useAppStore.getState().returnToTableLobby();
      if (isReady) resetToLobby(navigation);
      else resetToTabs(navigation);
    };
    /** From a match that the service doesn't play: it may have called it off, and the table waits for its players. */
    const backToTable = async () => {
      const tableId = useAppStore.getState().game?.tableId;
      if (isServerTable(tableId) && (await useAppStore.getState().returnToWaitingTable(tableId, true))) {
        resetToLobby(navigation);
      } else if (useAppStore.getState().game?.tableId === tableId) close();
    };
    return { leave, close, backToLobby, backToTable };
  }, [navigation, ask]);

  return { minimize, ...actions, leaving };
}
