import { type NavigationProp, useNavigation } from '@react-navigation/native';
import type { NativeStackNavigationProp } from '@react-navigation/native-stack';
import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { type AlertButton, AppAlert } from '../../core/alert';
import { GAMES, normalizeGameKey } from '../../core/catalog';
import { resetStackAction } from '../../core/navigation';
import type { RootStackParamList } from '../../core/routes';
import { getAccessToken } from '../../core/service/http';
import { useAppStore } from '../../core/store';
import { isMatchRunning, isServerTable } from '../../core/store/currentGame';
import { leaveWarning } from '../../core/store/tables/leaveWarning';

type Navigation = Pick<NavigationProp<RootStackParamList>, 'dispatch'>;

/** Goes to the first tab. Everything the player has selected there and on the other tabs stays. */
const resetToTabs = (navigation: Navigation) =>
  navigation.dispatch((stack) => {
    const tabs = stack.routes.find(({ name }) => name === 'Main');
    const state = tabs?.state && { routes: tabs.state.routes, index: 0 };
    return resetStackAction(stack, [{ ...tabs, name: 'Main', state }]);
  });

/**
 * Goes to the lobby. The tabs below it stay as the player left them, and a lobby that is already mounted stays mounted.
 */
export function resetToLobby(navigation: Navigation): void {
  navigation.dispatch((stack) => {
    const route = (routeName: 'Main' | 'Lobby') =>
      stack.routes.find(({ name }) => name === routeName) ?? { name: routeName };
    return resetStackAction(stack, [route('Main'), route('Lobby')]);
  });
}

/** Asks whether to give up a running match. Returns a function that withdraws the question. */
export type AskToLeave = (question: { title: string; message: string; giveUp: () => void }) => () => void;

export const askToLeaveInDialog: AskToLeave = ({ title, message, giveUp }) => {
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
 * Returns functions to leave the table of any game. While `leaving` is true, the screen must not render the table.
 * `ask` asks the player whether to give up a running match. Pass the same function in every render. `backLeaves` says
 * whether the back button gives up the seat after the match. If it doesn't, the button only closes the results, and
 * `ActiveGamePill` leads back to them. While `MatchEndCard` is open, that card handles the back button itself.
 */
export function useGameExit(ask: AskToLeave = askToLeaveInDialog, backLeaves = false) {
  const navigation = useNavigation<NativeStackNavigationProp<RootStackParamList>>();
  const [leaving, setLeaving] = useState(false);
  /**
   * Whether the navigator may remove this screen even during a match. A ref, because the navigator checks it before the
   * next render.
   */
  const canLeave = useRef(false);
  const withdrawQuestion = useRef(() => {});

  const minimize = useCallback(() => {
    canLeave.current = true;
    // Return to the existing tabs. If a second set of them opened above this screen, the covered table would keep
    // polling the service.
    navigation.popTo('Main');
    canLeave.current = false;
  }, [navigation]);

  useEffect(
    () =>
      navigation.addListener('beforeRemove', (event) => {
        if (canLeave.current) return;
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

  // Close the question when the match ends. If it were still open in the next lobby, “Ayrıl” would give up the seat
  // there.
  useEffect(() => {
    const unsubscribe = useAppStore.subscribe(() => {
      if (!isRunning()) withdrawQuestion.current();
    });
    return () => {
      unsubscribe();
      withdrawQuestion.current();
    };
  }, []);

  const actions = useMemo(() => {
    const startLeaving = () => {
      canLeave.current = true;
      setLeaving(true);
    };
    const leaveToTabs = (abandon: boolean) => {
      startLeaving();
      resetToTabs(navigation);
      useAppStore.getState().leaveGame({ abandon });
    };
    const close = () => leaveToTabs(false);
    const leave = () => {
      if (!isRunning()) return close();
      const { appSettings, game } = useAppStore.getState();
      const isOnline = Boolean(getAccessToken()) && isServerTable(game?.tableId);
      withdrawQuestion.current();
      withdrawQuestion.current = ask({
        title: 'Masadan ayrılıyor musun?',
        message: leaveWarning(appSettings, game?.stake ?? 0, isOnline, GAMES[normalizeGameKey(game?.gameType)].voice),
        // The match may have ended a moment before the tap.
        giveUp: () => leaveToTabs(isRunning()),
      });
    };
    const backToLobby = async () => {
      if (canLeave.current) return;
      startLeaving();
      const isReady = await useAppStore.getState().returnToTableLobby();
      if (isReady) resetToLobby(navigation);
      else resetToTabs(navigation);
    };
    /**
     * Leaves a match that can't be played here. If the table is waiting for players again, for example because the
     * service has called the match off, the player returns to its lobby.
     */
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
