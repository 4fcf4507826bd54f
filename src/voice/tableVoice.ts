import { AppAlert } from '../core/alert';
import { useCallConfig } from '../core/callConfig';
import { GAMES, normalizeGameKey } from '../core/catalog';
import { ownPropertyOf } from '../core/lookup';
import { useGameSession } from '../core/service/gameSession';
import { useAppStore } from '../core/store';
import { formatChips } from '../ui/format';
import { useCallStore } from './callStore';
import { engineOwner } from './engine';
import { ensureCallPermissions, hasMicrophonePermission } from './mediaPermissions';
import {
  allowAutoListening,
  beat,
  isListeningAtTable,
  isWaitingToTalk,
  lastVoiceLeaveReason,
  myId,
  openTableVoiceSession,
  reopenTableMic,
  type TableVoiceState,
  turnListenerIntoTalker,
  useTableVoice,
  waitToTalk,
} from './tableSession';
import { isTableVoiceNeeded } from './tableVoiceHolds';
import { refusalCode } from './voiceApi';

export type SeatVoiceState = 'off' | 'listening' | 'speaking';

/**
 * Returns what a player is doing in the voice chat that this phone has joined. This phone's own player is "off" while
 * silent. Except in the browser version, players who only listen are "off" too.
 */
export const useSeatSpeaking = (playerId: string): SeatVoiceState =>
  useTableVoice((voice) => seatVoiceState(voice, playerId));

function seatVoiceState({ status, speaking, inVoice }: TableVoiceState, playerId: string): SeatVoiceState {
  if (!playerId || status !== 'on') return 'off';
  if (ownPropertyOf(speaking, playerId)) return 'speaking';
  return ownPropertyOf(inVoice, playerId) ? 'listening' : 'off';
}

/** Whether voice chat is part of the game at this table. */
export function isVoiceGameTable(tableId: string): boolean {
  const session = useGameSession.getState();
  if (session.tableId === tableId && session.gameType) return GAMES[session.gameType].voice;
  const { lobbyTable } = useAppStore.getState();
  return (
    lobbyTable?.id === tableId && Boolean(lobbyTable.gameType) && GAMES[normalizeGameKey(lobbyTable.gameType)].voice
  );
}

const showNotice = (text: string) => AppAlert.alert('Sesli sohbet', text);

const MEMBERS_ONLY = 'Masada sesli sohbet için hesabınla giriş yapman gerekiyor.';
const VIP_ONLY = 'Bu masada yalnız VIP oyuncular konuşabiliyor. Sen dinleyebilirsin.';
const UNAVAILABLE = 'Masada sesli sohbet şu an kullanılamıyor.';

const JOIN_ERROR = new Map([
  ['not_seated', 'Sesli sohbete yalnız masada oturanlar katılabilir.'],
  ['chips', 'Sesli sohbet için bakiyen yetmiyor.'],
  ['guest_forbidden', MEMBERS_ONLY],
  ['table_voice_unavailable', UNAVAILABLE],
  ['not_found', UNAVAILABLE],
]);

const showJoinError = (error: unknown) =>
  showNotice(JOIN_ERROR.get(refusalCode(error)) ?? 'Sesli sohbete bağlanılamadı. Tekrar dene.');

const confirmPrice = (message: string) =>
  new Promise<boolean>((resolve) => {
    const refuse = () => resolve(false);
    const buttons = [
      { text: 'Vazgeç', style: 'cancel' as const, onPress: refuse },
      { text: 'Aç', onPress: () => resolve(true) },
    ];
    AppAlert.alert('Masada sesli sohbet', message, buttons, { cancelable: true, onDismiss: refuse });
  });

let isAsking = false;

/**
 * Asks the player to accept `price`, if there is one, and to allow the microphone if `microphone` is true. Resolves to
 * true only if the player has agreed to everything. If the player is already being asked, resolves to false at once.
 */
async function askToAgree(
  tableId: string,
  price: string | null,
  microphone: boolean,
  byHand: boolean,
): Promise<boolean> {
  if (isAsking) return false;
  isAsking = true;
  const player = myId();
  try {
    if (price && !(await confirmPrice(price))) return false;
    if (microphone) {
      const { mic } = await ensureCallPermissions(false, 'table', byHand);
      useTableVoice.setState({ refusedAt: mic ? null : tableId });
      if (!mic) return false;
    }
  } finally {
    isAsking = false;
  }
  // Another player may have signed in by now.
  return myId() === player;
}

/**
 * Handles the player's tap: joins the voice chat of a table that a screen shows, or turns a listener there into a
 * talker. Reports errors to the player.
 */
export const joinTableVoice = (tableId: string): Promise<void> => join(tableId, true);

/**
 * Joins or rejoins without a tap on the button. Uses the player's settings for this table, and shows no error if there
 * is no connection.
 */
export async function resumeTableVoice(tableId: string): Promise<void> {
  // Automatic listening may be joining right now, or a call may be ringing. `restoreVoiceOnReconnect` tries again.
  if (useTableVoice.getState().status === 'joining' || useCallStore.getState().phase === 'incoming')
    return waitToTalk(tableId);
  // If the player last refused the permission at this table, don't ask again when the table reopens, but only after a
  // tap on the button.
  if (useTableVoice.getState().refusedAt === tableId && !(await hasMicrophonePermission())) return;
  if (useTableVoice.getState().tableId === tableId) reopenTableMic();
  await join(tableId, false);
}

async function join(tableId: string, byHand: boolean): Promise<void> {
  if (isListeningAtTable(tableId)) return upgradeToTalk(tableId, byHand);
  if (useTableVoice.getState().status !== 'off') return;

  const { ready, speakers, perMin } = useCallConfig.getState().table;
  const { isGuest, isVip } = useAppStore.getState().user;
  if (!ready) return showNotice('Masada sesli sohbet yakında.');
  if (engineOwner() === 'call') return showNotice('Görüşme sürerken masada sesli sohbet açılamaz.');
  if (isGuest) return showNotice(MEMBERS_ONLY);

  const isVoiceGame = isVoiceGameTable(tableId);
  const mayTalk = isVoiceGame || speakers === 'all' || Boolean(isVip);
  const price = `Sesli sohbet dakikası ${formatChips(perMin)} çip. Açık kaldığı sürece her dakika düşer.`;
  if (!(await askToAgree(tableId, perMin > 0 && !isVoiceGame ? price : null, mayTalk, byHand))) return;

  // Automatic listening may have started by now.
  if (isListeningAtTable(tableId)) return upgradeToTalk(tableId, byHand);
  if (useTableVoice.getState().status === 'off') await joinToTalk(tableId, byHand);
}

const RETRY_MS = 3000;

/**
 * Lets a player who is waiting to talk (see `isWaitingToTalk`) join the voice chat once the match is connected and no
 * call is in the way. Watches for this until the returned function is called.
 */
export function restoreVoiceOnReconnect(tableId: string): () => void {
  const restore = () => {
    if (useGameSession.getState().status !== 'live' || !isWaitingToTalk(tableId) || engineOwner() === 'call') return;
    allowAutoListening();
    void resumeTableVoice(tableId);
  };
  const timer = setInterval(restore, RETRY_MS);
  const subscriptions = [
    // Don't wait for the timer if automatic listening has just joined or the voice chat has just been lost.
    useTableVoice.subscribe(({ status }, before) => {
      if (status === 'on' || before.status === 'on') restore();
    }),
    useGameSession.subscribe(({ status }, before) => {
      if (status !== 'live' || before.status === 'live') return;
      // A service that has restarted may have forgotten who is talking.
      void beat();
      restore();
    }),
  ];
  return () => {
    clearInterval(timer);
    for (const unsubscribe of subscriptions) unsubscribe();
  };
}

async function joinToTalk(tableId: string, byHand: boolean): Promise<void> {
  // The table may have closed while the phone asked for permission, and nothing would show the open microphone.
  if (!isTableVoiceNeeded(tableId)) return;
  allowAutoListening();
  try {
    const isOn = await openTableVoiceSession(tableId, 'talk', byHand);
    // This checks `mayTalk` and not `canSpeak`: if the game has only muted the player for now, the table's own screen
    // shows that.
    if (isOn && !useTableVoice.getState().mayTalk) showNotice(VIP_ONLY);
  } catch (error) {
    showJoinError(error);
  }
}

async function upgradeToTalk(tableId: string, byHand: boolean): Promise<void> {
  const { busy, mayTalk } = useTableVoice.getState();
  if (busy) return;
  if (!mayTalk) return showNotice(VIP_ONLY);
  const { perMin } = useCallConfig.getState().table;
  const price = `Konuşma dakikası ${formatChips(perMin)} çip. Mikrofon açık kaldığı sürece her dakika düşer.`;
  if (!(await askToAgree(tableId, perMin > 0 ? price : null, true, byHand))) return;

  if (isListeningAtTable(tableId)) await turnListenerIntoTalker(byHand).catch(showJoinError);
  // While Android shows its microphone dialog, the app isn't active. If that has ended the listener's session, join
  // again.
  else if (useTableVoice.getState().status === 'off' && lastVoiceLeaveReason(tableId) === 'background')
    await joinToTalk(tableId, byHand);
}
