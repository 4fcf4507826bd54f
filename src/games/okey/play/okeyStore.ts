import { create } from 'zustand';
import type { MatchConnectionStatus, MatchEndRecord } from '../../../core/service/onlineConnection';
import type { User } from '../../../core/store/records';
import type { MatchSettlement } from '../../../core/store/tables/matchResults';
import type { GameEvent } from '../../engine';
import { emptySlots } from '../../tilekit/rules/placeBlocksOnRack';
import type { Tile } from '../../tilekit/rules/tiles';
import { OKEY_RACK_SLOTS } from '../rules/rack';
import type { OkeySeatView } from '../rules/view';
import type { LocalOkeyEnd } from './localRoom';

/** The Okey table as the player sees it, whoever hosts the match. Only the functions in okeyGame.ts write to it. */
export interface OkeyStoreState {
  view: OkeySeatView | null;
  /** The hand in the player's own order. */
  rack: (Tile | null)[];
  status: 'idle' | MatchConnectionStatus;
  /** Details of the status for the player: an error, or how many players have joined. */
  info: string | null;
  /** Whether this phone hosts the match. */
  local: boolean;
  /** Whether a draw from the stock is in flight. Only the service knows which tile it is. */
  drawing: boolean;
  /** End of the turn, or of the pause between two hands, on the clock of `performance.now()`. */
  turnDeadline: number | null;
  end: MatchEndRecord | LocalOkeyEnd | null;
  /** How the service settled the match. `ok` is false if it didn't. */
  result: MatchSettlement | null;
  /** The events that led to the current view. */
  events: { seq: number; list: GameEvent[] };
  roster: ReadonlyMap<string, User>;
  startedAt: number;
}

export const emptyRack = (): (Tile | null)[] => emptySlots(OKEY_RACK_SLOTS);

export const initialOkeyStore = (): OkeyStoreState => ({
  view: null,
  rack: emptyRack(),
  status: 'idle',
  info: null,
  local: false,
  drawing: false,
  turnDeadline: null,
  end: null,
  result: null,
  events: { seq: 0, list: [] },
  roster: new Map(),
  startedAt: 0,
});

export const useOkeyStore = create<OkeyStoreState>()(initialOkeyStore);
