import { create } from 'zustand';
import type { ConnectionStatus, EndRecord } from '../../../core/service/onlineConnection';
import type { User } from '../../../core/store/records';
import type { MatchAnswer } from '../../../core/store/tables/matchResults';
import type { GameEvent } from '../../engine';
import { emptySlots } from '../../tilekit/rules/placeBlocks';
import type { Tile } from '../../tilekit/rules/tiles';
import { OKEY_RACK_SLOTS } from '../rules/rack';
import type { OkeySeatView } from '../rules/view';
import type { LocalOkeyEnd } from './localRoom';

/** The classic table as the player sees it, whoever hosts its match. Only the functions of okeyGame.ts write it. */
export interface OkeyStoreState {
  view: OkeySeatView | null;
  /** The player's own order of the hand. */
  rack: (Tile | null)[];
  status: 'idle' | ConnectionStatus;
  /** What the status means for the player: an error, or how many are there. */
  info: string | null;
  /** The phone itself plays the match. */
  local: boolean;
  /** A tile was asked of the stock, and only the service knows which one it is. */
  drawing: boolean;
  /** End of the turn, or of the pause between two hands, on this phone's clock. */
  turnDeadline: number | null;
  end: EndRecord | LocalOkeyEnd | null;
  /** How the service has settled the match. `ok` is false when it won't. */
  result: MatchAnswer | null;
  /** What has led to the view. */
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
