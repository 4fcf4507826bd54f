export type SeatSpeaking = 'off' | 'listening' | 'speaking';

/** What a player does in the table's voice chat. The app has none yet, so every seat is silent. */
export const useSeatSpeaking = (_playerId: string): SeatSpeaking => 'off';

export const leaveTableVoice = async (_reason: string): Promise<void> => {};
