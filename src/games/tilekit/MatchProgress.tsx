import type { StyleProp, TextStyle } from 'react-native';
import type { ResultRecord } from '../../core/onlineConnection';
import type { MatchProgress } from '../../core/progression';

/** What a results screen knows of the player's gains. */
export interface MatchGains {
  /** Null while the service still counts. */
  data: MatchProgress | null;
  table?: ResultRecord['table'];
}

export const AUTO_LOBBY_SEC = 6;

export function MatchProgressCard(_: { progress: MatchGains | null; compact?: boolean }) {
  return null;
}

export function LobbyCountdown(_: { seconds?: number; onDone: () => void; style?: StyleProp<TextStyle> }) {
  return null;
}
