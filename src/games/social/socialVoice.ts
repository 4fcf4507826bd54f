import { useCallback, useEffect, useMemo, useRef } from 'react';
import { useCallConfig } from '../../core/callConfig';
import { hasSeatInThisWindow, useGameSession } from '../../core/service/gameSession';
import { useAppStore } from '../../core/store';
import { hasTableChat } from '../../core/store/currentGame';
import { onAppState } from '../../platform/appState';
import { setTableListen, setTableMic, switchTableMic, useTableVoice } from '../../voice/tableSession';
import { joinTableVoice, resumeTableVoice } from '../../voice/tableVoice';
import { holdTableVoice } from '../../voice/tableVoiceHolds';
import { saveVoiceSettings, useVoiceSettings } from '../../voice/voiceSettings';

/** The player's state in this table's voice chat, and what the buttons do */
export type SocialVoiceState = ReturnType<typeof useSocialVoice>;

/**
 * Returns the player's state in the voice chat of a table of Gece Köyü or Casus Kim. Once the game lets the player
 * speak (`canTalk`), tries to join as a talker without a tap, unless the player is a guest or has refused the
 * microphone at this table.
 */
export function useSocialVoice(tableId: string, canTalk: boolean) {
  const ready = useCallConfig((config) => config.table.ready);
  const isGuest = useAppStore((state) => Boolean(state.user.isGuest));
  const status = useTableVoice((voice) => (voice.tableId === tableId ? voice.status : 'off'));
  const busy = useTableVoice((voice) => voice.tableId === tableId && voice.busy);
  const mode = useTableVoice((voice) => voice.mode);
  const canSpeak = useTableVoice((voice) => voice.canSpeak);
  const isMicOn = useTableVoice((voice) => voice.micOn);
  const hearsOthers = useTableVoice((voice) => voice.listenOn);
  const ptt = useVoiceSettings((choice) => choice.tableId === tableId && choice.ptt);
  /** Whether the player is holding the push-to-talk button to speak */
  const isHeld = useRef(false);
  const joinedTableId = useRef('');

  const valid = useGameSession(hasSeatInThisWindow) && hasTableChat(tableId);
  const on = valid && status === 'on';
  const talking = on && mode === 'talk';
  const micOn = talking && isMicOn;

  useEffect(() => (valid && ready ? holdTableVoice(tableId) : undefined), [valid, ready, tableId]);

  useEffect(() => {
    if (!valid) joinedTableId.current = '';
    if (!valid || !ready || isGuest || !canTalk || joinedTableId.current === tableId) return;
    // Remember the table, so that the microphone stays off if the game mutes the player and later lets them talk again.
    joinedTableId.current = tableId;
    void resumeTableVoice(tableId);
  }, [valid, ready, isGuest, canTalk, tableId]);

  const pressOut = useCallback(() => {
    if (!isHeld.current) return;
    isHeld.current = false;
    switchTableMic(false);
  }, []);

  // End push-to-talk when the app goes to the background or the table closes. A button that unmounts while it is held
  // reports no release.
  useEffect(() => {
    const unsubscribe = onAppState((active) => {
      if (!active) pressOut();
    });
    return () => {
      unsubscribe();
      pressOut();
    };
  }, [pressOut]);

  useEffect(() => {
    if (!canTalk) isHeld.current = false;
    if (micOn && (!canTalk || (ptt && !isHeld.current))) switchTableMic(false);
  }, [canTalk, micOn, ptt]);

  const actions = useMemo(() => {
    const canTurnOn = canTalk && talking && canSpeak;
    return {
      toggleMic: () => {
        if (canTurnOn) setTableMic(!micOn);
        else if (canTalk && !talking && valid) void joinTableVoice(tableId);
      },
      pressIn: () => {
        if (!ptt || !canTurnOn) return;
        isHeld.current = true;
        switchTableMic(true);
      },
      setPtt: (isPtt: boolean) => {
        saveVoiceSettings(tableId, { ptt: isPtt });
        isHeld.current = false;
        if (canTurnOn) setTableMic(!isPtt);
      },
    };
  }, [canTalk, talking, canSpeak, micOn, ptt, valid, tableId]);

  return {
    ready,
    isGuest,
    valid,
    on,
    talking,
    listening: on && mode === 'listen',
    joining: valid && (status === 'joining' || busy),
    micOn,
    canSpeak,
    canTalk,
    listenOn: !on || hearsOthers,
    ptt,
    ...actions,
    pressOut,
    toggleListen: () => {
      if (on) setTableListen(!hearsOthers);
    },
  };
}
