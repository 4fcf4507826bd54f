import { create } from 'zustand';
import { isRecord } from '../core/lookup';
import { useAppStore } from '../core/store';
import { plainStore } from '../platform/plainStore';

/**
 * The player's settings for a table's voice chat. They outlive a voice session and even the app, because tables can be
 * minimized and reopened, and phones end apps in the background.
 */
interface VoiceSettings {
  tableId: string | null;
  micOn: boolean;
  listenOn: boolean;
  /** The microphone is open only while its button is held. */
  ptt: boolean;
}

const CHOICE_KEY = 'tableVoice:chosen:v1';
const UNTOUCHED: VoiceSettings = { tableId: null, micOn: true, listenOn: true, ptt: false };
/** Screens only read this store; the functions below write it. */
export const useVoiceSettings = create<VoiceSettings>()(() => UNTOUCHED);

export function voiceSettingsAt(tableId: string | null): VoiceSettings {
  const choice = useVoiceSettings.getState();
  return choice.tableId === tableId ? choice : UNTOUCHED;
}

export function saveVoiceSettings(tableId: string | null, change: Partial<VoiceSettings>): void {
  const choice = { ...voiceSettingsAt(tableId), tableId, ...change };
  useVoiceSettings.setState(choice);
  void plainStore.set(CHOICE_KEY, JSON.stringify(choice));
}

/** Loads the settings that were made at this table before the app restarted, or in the player's other window. */
export async function loadVoiceSettings(tableId: string, isTooLate: () => boolean): Promise<void> {
  const kept: unknown = await plainStore
    .get(CHOICE_KEY)
    .then((text) => JSON.parse(text ?? 'null'))
    .catch(() => null);
  if (!isTooLate() && isRecord(kept) && kept.tableId === tableId) useVoiceSettings.setState({ ...UNTOUCHED, ...kept });
}

export function clearVoiceSettings(): void {
  useVoiceSettings.setState(UNTOUCHED);
  void plainStore.remove(CHOICE_KEY);
}

/** Whether the microphone should be open without a button being held. That button exists only in a match. */
export function isMicWanted(tableId: string | null): boolean {
  const { micOn, ptt } = voiceSettingsAt(tableId);
  return micOn && (!ptt || useAppStore.getState().lobbyTable?.id === tableId);
}
