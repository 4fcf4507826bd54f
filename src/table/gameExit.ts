import { CommonActions, type NavigationProp, useNavigation } from '@react-navigation/native';
import type { NativeStackNavigationProp } from '@react-navigation/native-stack';
import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { useGameSession } from '../core/gameSession';
import { getAccessToken } from '../core/http';
import { useAppStore } from '../core/store';
import type { AppState } from '../core/storeTypes';
import { groupDigits } from '../core/turkish';
import { isServerTable } from '../games/okey101/play/record';
import { AppAlert } from '../ui/alert';
import type { RootStackParamList } from '../ui/routes';

type Settings = AppState['appSettings'];

/** A setting is a number or its text. */
function wholeSetting(value: string | number | undefined, standard: number): number {
  if (value === undefined || value === null || String(value).trim() === '') return standard;
  const number = Number(value);
  return Number.isFinite(number) ? Math.max(0, Math.trunc(number)) : standard;
}

const wholeStake = (stake: number | undefined) => Math.max(0, Math.floor(stake || 0));

/** The chips that leaving a running match costs besides the stake. */
export function leavePenalty(settings: Settings, stake: number): number {
  switch (settings.leave_penalty_mode) {
    case 'none':
      return 0;
    case 'fixed':
      return wholeSetting(settings.leave_penalty_fixed, 50_000);
    default:
      return wholeStake(stake) * wholeSetting(settings.leave_penalty_multiplier, 2);
  }
}

/** What the player is told before leaving. A match that runs on this phone alone costs nothing. */
export function leaveWarning(settings: Settings, stake: number, online = true): string {
  const warning = 'Oyun bitmeden ayrılırsan yerin hemen bir botla dolar.';
  if (!online) return warning;

  const lost = wholeStake(stake);
  const penalty = leavePenalty(settings, lost);
  const losing = `Masaya koyduğun ${groupDigits(lost)} çip geri verilmez`;
  const paying = `${groupDigits(penalty)} çip ceza kesilir. Çipin yetmezse bakiyen 0 olur.`;
  if (lost > 0 && penalty > 0) return `${warning}\n${losing}, ayrıca ${paying}`;
  if (penalty > 0) return `${warning}\n${paying}`;
  return lost > 0 ? `${warning}\n${losing}.` : warning;
}

/** Leads to the lobby. The tabs below it stay as the player left them. */
export function resetToLobby(navigation: Pick<NavigationProp<RootStackParamList>, 'dispatch'>): void {
  navigation.dispatch((state) => {
    const tabs = state.routes.find(({ name }) => name === 'Main') ?? { name: 'Main' };
    return CommonActions.reset({ ...state, index: 1, routes: [tabs, { name: 'Lobby' }] });
  });
}

/** The last card has fallen: the service has settled the match, even if its end card is still to come. */
function isOver(): boolean {
  const { end, view } = useGameSession.getState();
  return end !== null || view?.matchOver === true;
}

const isRunning = () => useAppStore.getState().game?.phase === 'playing' && !useGameSession.getState().end;

/** The ways out of a match that the service plays. While `leaving` is on, the screen is to draw nothing of it. */
export function useGameExit() {
  const navigation = useNavigation<NativeStackNavigationProp<RootStackParamList>>();
  const [leaving, setLeaving] = useState(false);
  /** Known before the next drawing: the navigator asks at once whether the screen may go. */
  const mayGo = useRef(false);

  const minimize = useCallback(() => {
    mayGo.current = true;
    // Back to the tabs that are there. A second set of them would lie over a table that goes on asking the service.
    navigation.popTo('Main');
    mayGo.current = false;
  }, [navigation]);

  useEffect(
    () =>
      navigation.addListener('beforeRemove', (event) => {
        if (mayGo.current || !isRunning()) return;
        event.preventDefault();
        minimize();
      }),
    [navigation, minimize],
  );

  const actions = useMemo(() => {
    const goOut = () => {
      mayGo.current = true;
      setLeaving(true);
    };
    const close = () => {
      goOut();
      navigation.reset({ index: 0, routes: [{ name: 'Main' }] });
      useAppStore.getState().leaveGame();
    };
    const giveUp = () => {
      // The match may have ended while the question was open.
      if (isOver()) return close();
      goOut();
      navigation.reset({ index: 0, routes: [{ name: 'Main' }] });
      useAppStore.getState().leaveGame({ abandon: true });
    };
    const leave = () => {
      if (isOver()) return close();
      const { appSettings, game } = useAppStore.getState();
      const online = Boolean(getAccessToken()) && isServerTable(game?.tableId);
      AppAlert.alert('Masadan ayrıl?', leaveWarning(appSettings, game?.stake ?? 0, online), [
        { text: 'Kal', style: 'cancel' },
        { text: 'Ayrıl', style: 'destructive', onPress: giveUp },
      ]);
    };
    const backToLobby = async () => {
      if (mayGo.current) return;
      goOut();
      const isReady = await useAppStore.getState().returnToTableLobby();
      if (isReady) resetToLobby(navigation);
      else navigation.reset({ index: 0, routes: [{ name: 'Main' }] });
    };
    return { leave, close, backToLobby };
  }, [navigation]);

  return { minimize, ...actions, leaving };
}
