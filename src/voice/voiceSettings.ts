import { create } from 'zustand';
import { isRecord } from '../core/lookup';
import { useAppStore } from '../core/store';
import { unencryptedStore } from '../platform/unencryptedStore';

/**
 * The player's settings for a table's voice chat. They outlive a voice session and even the app, because tables can be
 * minimized and reopened, and phones end apps in the background.
 */
interface VoiceSettings {
  tableId: string | null;
  micOn: boolean;
  listenOn: boolean;
  /** In a match, the microphone is open only while its button is held. */
  ptt: boolean;
}

const SETTINGS_KEY = 'tableVoice:chosen:v1';
const DEFAULT_SETTINGS: VoiceSettings = { tableId: null, micOn: true, listenOn: true, ptt: false };
/** Screens only read this store; the functions below write it. */
export const useVoiceSettings = create<VoiceSettings>()(() => DEFAULT_SETTINGS);

export function voiceSettingsAtTable(tableId: string | null): VoiceSettings {
  const settings = useVoiceSettings.getState();
  return settings.tableId === tableId ? settings : DEFAULT_SETTINGS;
}

export function saveVoiceSettings(tableId: string | null, change: Partial<VoiceSettings>): void {
  const settings = { ...voiceSettingsAtTable(tableId), tableId, ...change };
  useVoiceSettings.setState(settings);
  void unencryptedStore.set(SETTINGS_KEY, JSON.stringify(settings));
}

/** Loads the settings that were made at this table before the app restarted, or in the player's other window. */
export async function loadVoiceSettings(tableId: string, isTooLate: () => boolean): Promise<void> {
  const storedSettings: unknown = await unencryptedStore
    .get(SETTINGS_KEY)
    .then((text) => JSON.parse(text ?? 'null'))
    .catch(() => null);
  if (!isTooLate() && isRecord(storedSettings) && storedSettings.tableId === tableId)
    useVoiceSettings.setState({ ...DEFAULT_SETTINGS, ...storedSettings });
}

export function clearVoiceSettings(): void {
  useVoiceSettings.setState(DEFAULT_SETTINGS);
  void unencryptedStore.remove(SETTINGS_KEY);
}

/**
 * Whether the microphone should be open while no button is held. With push-to-talk, that is so only in the lobby,
 * because the button exists only in a match.
 */
export function isMicWanted(tableId: string | null): boolean {
  const { micOn, ptt } = voiceSettingsAtTable(tableId);
  return micOn && (!ptt || useAppStore.getState().lobbyTable?.id === tableId);
}
