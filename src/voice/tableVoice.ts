import { create } from 'zustand';

export type SeatSpeaking = 'off' | 'listening' | 'speaking';

export interface TableVoiceState {
  /** The table whose voice chat the player is in. */
  tableId: string | null;
  status: 'off' | 'joining' | 'on';
  mode: 'talk' | 'listen';
  /** Turning from listening into talking. */
  busy: boolean;
  micOn: boolean;
  /** Whether the service lets the player speak there. */
  canSpeak: boolean;
}

/** The app has no voice chat at tables yet, so nobody is ever in one. */
export const useTableVoice = create<TableVoiceState>()(() => ({
  tableId: null,
  status: 'off',
  mode: 'listen',
  busy: false,
  micOn: false,
  canSpeak: false,
}));

/** What a player does in the table's voice chat. */
export const useSeatSpeaking = (_playerId: string): SeatSpeaking => 'off';

export const leaveTableVoice = async (_reason: string): Promise<void> => {};
