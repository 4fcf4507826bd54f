import type { NativeStackNavigationProp } from '@react-navigation/native-stack';
import { type RefObject, useEffect, useMemo, useRef, useState } from 'react';
import { Keyboard, type View } from 'react-native';
import { ownPropertyOf } from '../../core/lookup';
import type { RootStackParamList } from '../../core/routes';
import { setGameSfxMuted, warmupGameSfx } from '../../core/sounds';
import { useAppStore } from '../../core/store';
import { isInMatch } from '../../core/store/currentGame';
import { useKeyboardOverlap } from '../../ui/keyboard';
import { useWhileFocused } from '../../ui/screenFocus';
import { alertInLobby, isCountdownRunning, useLobbySession } from '../lobbySession';
import { currentLobbyFacts, exitLobby, pickSeat, startNow, toggleReady } from './lobbyActions';
import { type LobbyFacts, type LobbySeat, lobbyFacts } from './lobbyFacts';

/** The state and actions that the parts of the lobby screen share. */
export interface LobbyControls extends LobbyFacts {
  /**
   * The seats in display order, starting at the bottom of the drawing. The seat there is the one where the player sat
   * when the screen opened, because the table doesn't rotate when the player moves. If the table shrinks and loses that
   * seat, the player's seat at that moment takes its place.
   */
  around: LobbySeat[];
  muted: boolean;
  /** Height of the screen area that the keyboard covers: at least 1 while it is open, 0 while it is closed. */
  keyboardH: number;
  /** Props for the screen's root view. Its position shows how much of the screen the keyboard covers. */
  page: { ref: RefObject<View | null>; onLayout(): void };
  inviteOpen: boolean;
  setInviteOpen(open: boolean): void;
  exitLobby(): void;
  minimize(): void;
  toggleReady(): void;
  startNow(): void;
  pickSeat(seat: number): void;
  onEmptySeat(seat: number): void;
  toggleMuted(): void;
}

export type LobbyScreenNavigation = NativeStackNavigationProp<RootStackParamList, 'Lobby'>;

export function useLobbyControls(navigation: LobbyScreenNavigation): LobbyControls {
  const facts = useLobbyFacts();
  const { lobbyTable, mySeat, seats, tableId, total, user } = facts;
  const muted = useLobbySession((state) => state.muted);
  const [inviteOpen, setInviteOpen] = useState(false);
  const { open: isTyping, overlap, ref, onLayout } = useKeyboardOverlap();
  const exits = useExits(navigation);
  useMute(muted);

  const firstSeat = useRef<number | null>(null);
  const hasFirstSeat = firstSeat.current !== null && firstSeat.current < total;
  // The lobby may open before the service has sent the player's seat. Until then, `mySeat` is only a guess, so don't
  // store it in `firstSeat`.
  const hasSeats = !tableId || ownPropertyOf(lobbyTable?.seatOf, user.id) !== undefined;
  if (!hasFirstSeat && hasSeats && seats.some(({ me }) => me)) firstSeat.current = mySeat;
  const nearestSeat = firstSeat.current !== null && firstSeat.current < total ? firstSeat.current : mySeat;

  const actions = useMemo(
    () => ({
      toggleReady: () => void toggleReady(),
      toggleMuted: () => useLobbySession.setState((state) => ({ muted: !state.muted })),
      startNow: () => void startNow(),
      pickSeat: (seat: number) => void pickSeat(seat),
      onEmptySeat: (seat: number) => offerSeat(seat, () => setInviteOpen(true)),
    }),
    [],
  );
  return {
    ...facts,
    around: useMemo(() => [...seats.slice(nearestSeat), ...seats.slice(0, nearestSeat)], [seats, nearestSeat]),
    muted,
    // In a window that shrinks for the keyboard, the overlap is 0 although the keyboard is open. Return at least 1,
    // because 0 means that it is closed.
    keyboardH: isTyping ? Math.max(1, overlap) : 0,
    page: { ref, onLayout },
    inviteOpen,
    setInviteOpen,
    ...exits,
    ...actions,
  };
}

function useLobbyFacts(): LobbyFacts {
  const lobbyTable = useAppStore((state) => state.lobbyTable);
  const lobbyReady = useAppStore((state) => state.lobbyReady);
  const user = useAppStore((state) => state.user);
  const counting = useLobbySession(isCountdownRunning);
  const botsMode = useLobbySession((state) => state.botsMode);
  const lastGame = useRef<LobbyFacts['game']>(undefined);
  const facts = useMemo(
    () => lobbyFacts({ lobbyTable, lobbyReady, user, counting, botsMode, lastGame: lastGame.current }),
    [lobbyTable, lobbyReady, user, counting, botsMode],
  );
  lastGame.current = facts.game;
  return facts;
}

/** Opens the invite sheet, or moves the player to the empty seat. If both are possible, the player chooses. */
function offerSeat(seat: number, invite: () => void): void {
  const { canInvite, canPickSeat } = currentLobbyFacts();
  const move = () => void pickSeat(seat);
  if (canInvite && canPickSeat) {
    alertInLobby('Boş koltuk', 'Arkadaşını davet edebilir ya da bu koltuğa geçebilirsin.', [
      { text: 'Vazgeç', style: 'cancel' },
      { text: 'Davet et', onPress: invite },
      { text: 'Buraya geç', onPress: move },
    ]);
  } else if (canInvite) invite();
  else if (canPickSeat) move();
}

/**
 * Returns the ways out of the lobby. `exitLobby` gives up the seat, unless the player is returning to a match. Every
 * other way keeps the seat, and the lobby continues without its screen.
 */
function useExits(navigation: LobbyScreenNavigation) {
  const canClose = useRef(false);
  const exits = useMemo(() => {
    const minimize = () => {
      canClose.current = true;
      Keyboard.dismiss();
      navigation.popTo('Main');
    };
    const leave = () => {
      canClose.current = true;
      useAppStore.getState().leaveGame();
      if (navigation.canGoBack()) navigation.goBack();
      else navigation.navigate('Main');
    };
    return {
      minimize,
      // A player who is returning to a match can only leave it at its table, where they read what that costs.
      exitLobby: () => (isInMatch(useAppStore.getState()) ? minimize() : exitLobby(leave)),
    };
  }, [navigation]);

  // The browser's forward button can open the lobby without a table.
  useEffect(() => {
    if (!useAppStore.getState().lobbyTable) navigation.popTo('Main');
  }, [navigation]);

  useEffect(() => {
    const subscriptions = [
      navigation.addListener('beforeRemove', (event) => {
        if (canClose.current || !useAppStore.getState().lobbyTable) return;
        event.preventDefault();
        exits.minimize();
      }),
      navigation.addListener('focus', () => {
        canClose.current = false;
      }),
    ];
    return () => {
      for (const unsubscribe of subscriptions) unsubscribe();
    };
  }, [navigation, exits]);
  return exits;
}

function useMute(muted: boolean): void {
  useEffect(() => setGameSfxMuted(muted), [muted]);
  useWhileFocused(() => {
    if (!muted) warmupGameSfx();
  }, [muted]);
}
