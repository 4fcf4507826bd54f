import { useCallback, useEffect, useRef } from 'react';
import { AppAlert } from '../../core/alert';
import { useCallConfig } from '../../core/callConfig';
import { hasSeatInThisWindow, useGameSession } from '../../core/service/gameSession';
import { useAppStore } from '../../core/store';
import { hasTableChat } from '../../core/store/currentGame';
import { setTableMic, type TableVoiceState, useTableVoice } from '../../voice/tableSession';
import { joinTableVoice, resumeTableVoice } from '../../voice/tableVoice';

/** `none` hides the button: this table has no voice chat for the player. */
export type CizVoiceState = 'none' | 'joining' | 'listen' | 'on' | 'muted' | 'off';

function stateAt(tableId: string, voice: TableVoiceState): Exclude<CizVoiceState, 'none'> {
  if (voice.tableId !== tableId) return 'off';
  if (voice.status === 'joining' || voice.busy) return 'joining';
  if (voice.status !== 'on') return 'off';
  if (voice.mode === 'listen') return 'listen';
  return voice.micOn ? 'on' : 'muted';
}

/**
 * Returns the player's state in the table's voice chat. If the service has set no price for voice chat at tables, also
 * tries to join the chat automatically.
 */
export function useCizVoice(tableId: string) {
  const ready = useCallConfig((config) => config.table.ready);
  const isFree = useCallConfig((config) => config.table.perMin <= 0);
  const isGuest = useAppStore((state) => Boolean(state.user.isGuest));
  const channel = useTableVoice((voice) => stateAt(tableId, voice));
  const status = useTableVoice((voice) => voice.status);
  const isOffered = useGameSession(hasSeatInThisWindow) && hasTableChat(tableId) && ready && !isGuest;
  const state: CizVoiceState = isOffered ? channel : 'none';
  /**
   * The table whose voice chat this hook last tried to join. As long as the table stays mounted and that chat is
   * available, the hook doesn't join it a second time on its own. Otherwise, each refusal by the service would start
   * the next attempt at once.
   */
  const joinedTableId = useRef('');

  // biome-ignore lint/correctness/useExhaustiveDependencies: the effect also reads the voice state of another table, which changes with `status`
  useEffect(() => {
    if (!isOffered) joinedTableId.current = '';
    if (!isOffered || !isFree || joinedTableId.current === tableId) return;
    const voice = useTableVoice.getState();
    if (voice.status !== 'off' && voice.tableId !== tableId) return;
    joinedTableId.current = tableId;
    void resumeTableVoice(tableId);
  }, [isOffered, isFree, tableId, status]);

  const press = useCallback(() => {
    if (state === 'off' || state === 'listen') {
      joinedTableId.current = tableId;
      void joinTableVoice(tableId);
    } else if (state === 'on' || state === 'muted') {
      if (useTableVoice.getState().canSpeak) setTableMic(state === 'muted');
      else AppAlert.alert('Sesli sohbet', 'Bu masada şu an konuşamıyorsun; masadakileri dinleyebilirsin.');
    }
  }, [state, tableId]);
  return { state, press, voiceOn: state === 'on' || state === 'muted' || state === 'listen' };
}
