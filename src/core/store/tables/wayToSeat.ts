import { recordsOf } from '../../lookup';
import { api, LOBBY } from '../../service/api';
import { ApiFailure, refusalOf } from '../../service/refusal';
import { stillPlaying } from '../lateAnswers';
import { mapTable, type Table } from '../records';
import type { ActionResult, Store } from '../storeTypes';
import { isMatchRunning } from '../tableGame';
import { refuse, refusedBy } from './tableFailures';
import { isLeaving, seatTaker, settleLeave } from './unheard';
import { readWayBack } from './wayBack';

const LOOK_AGAIN_MS = 3000;

/** Asks for a seat. Some services refuse players who already sit at this very table: those have their seat. */
export async function askToJoin(tableId: string, password?: string): Promise<void> {
  try {
    await api.joinTable(tableId, password);
  } catch (error) {
    if (refusedBy(error).tableId !== tableId) throw error;
  }
}

/** How the player gets a seat, whatever the line does to the question and its answer. */
export function waysToSeat(store: Store) {
  const { getState } = store;

  /** The answer about the last seat was lost. Of any other seat the player may know, on another phone of theirs. */
  let mayBeSeated = false;
  /** How many seats are being asked for. */
  let underWay = 0;

  const openTables = async () => recordsOf((await api.tables().catch(() => null))?.tables)?.map(mapTable);

  /** Where the player sits. Lists leave out tables with a match, but the phone knows where its player sat last. */
  const findOwnTable = async (): Promise<Table | undefined> => {
    const me = getState().user.id;
    const record = await readWayBack().catch(() => null);
    const lastId = record?.tableId ?? record?.leftId;
    const [last, listed = []] = await Promise.all([lastId ? api.table(lastId).catch(() => null) : null, openTables()]);
    const isMine = ({ status, players }: Table) => status !== 'finished' && players.some(({ id }) => id === me);
    return [mapTable(last?.table), ...listed].find(isMine);
  };

  /** The same refusal with the table where the player sits, which some services leave out. */
  const withTable = async (error: unknown): Promise<unknown> => {
    const { reason, tableId } = refusedBy(error);
    if (reason !== 'seated' || tableId) return error;
    const own = await findOwnTable();
    return own ? new ApiFailure(409, { error: `already_seated:${own.id}` }) : error;
  };

  /**
   * A seat that was asked for on a dying line may be the player's without anybody here knowing. It must not keep them from
   * the next one.
   */
  const askForSeat = async <Answer>(ask: () => Promise<Answer>, isHere: () => boolean): Promise<Answer> => {
    underWay += 1;
    const askOnce = async () => {
      const answer = await ask();
      mayBeSeated = false;
      return answer;
    };
    try {
      return await askOnce();
    } catch (failure) {
      const error = await withTable(failure);
      mayBeSeated ||= refusalOf(error) === null;
      const { tableId } = refusedBy(error);
      if (!tableId || !isHere()) throw error;
      if (isLeaving(store, tableId)) {
        // Its result or its leave is still on a slow way to the service.
        await settleLeave(store);
        return await askOnce();
      }
      if (!mayBeSeated) throw error;
      const { table } = await api.table(tableId);
      // A match that runs somewhere has been paid for.
      if (table?.status !== 'waiting' && table?.status !== 'full') throw error;
      await api.leaveTable(tableId, { playId: LOBBY });
      return await askOnce();
    } finally {
      underWay -= 1;
    }
  };

  /** A table that the service has opened without the phone hearing of it: others would sit down there and wait. */
  const findUnheard = async (name: string, isHere: () => boolean): Promise<string | undefined> => {
    while (isHere()) {
      const listed = await openTables();
      // Another seat that is being asked for may be this one, or end it.
      if (listed && isHere() && underWay === 0) {
        const { user, lobbyTable, game } = getState();
        if (lobbyTable || game) return undefined;
        return listed.find((table) => table.ownerId === user.id && table.name === name)?.id;
      }
      await new Promise((resolve) => setTimeout(resolve, LOOK_AGAIN_MS));
    }
  };

  /**
   * The one way to a seat, at a new table as at an open one. Begin it before anything is waited for: it belongs to who
   * plays now. A seat that its player can't use any more is given back; `lostAt` finds the table when the answer was lost.
   */
  const wayToSeat = () => {
    const isHere = stillPlaying();
    const giveBack = seatTaker(store);
    return async <Answer>(
      ask: () => Promise<Answer>,
      tableOf: (answer: Answer) => unknown,
      lostAt?: () => Promise<string | undefined>,
    ): Promise<{ answer: Answer; refusal?: undefined } | { answer?: undefined; refusal: ActionResult }> => {
      if (getState().game?.matchOver) getState().leaveGame();
      await settleLeave(store);
      if (!isHere()) return { refusal: refuse('left') };
      let answer: Answer;
      try {
        answer = await askForSeat(ask, isHere);
      } catch (error) {
        // The others there would wait for somebody who knows nothing of it.
        if (refusalOf(error) === null) void lostAt?.().then((tableId) => tableId && giveBack(tableId));
        return { refusal: isHere() ? refusedBy(error) : refuse('left') };
      }
      if (isHere() && !isMatchRunning(getState().game)) return { answer };
      const tableId = tableOf(answer);
      if (tableId) giveBack(String(tableId));
      return { refusal: refuse(isHere() ? 'playing' : 'left') };
    };
  };

  return { wayToSeat, findUnheard };
}
