import { parseRecords } from '../../lookup';
import { api, PLAY_ID_WITHOUT_MATCH } from '../../service/api';
import { ApiFailure, refusalOf } from '../../service/refusal';
import { isInMatch } from '../currentGame';
import { internalStoreState } from '../internalStoreState';
import { mapTable, type Table } from '../records';
import { stillSignedInGuard } from '../staleResponses';
import type { ActionResult, Store } from '../storeTypes';
import { hasDueLeaveOrResult, seatReleaser, settleLeave } from './pendingReports';
import { readTableResumeRecord } from './resumeRecord';
import { tableRefusalOf, tableRefusalResult } from './tableFailures';

const RETRY_MS = 3000;

/**
 * Requests a seat. If the service refuses because the player already has a seat, and names this table, that counts as
 * success.
 */
export async function requestJoin(tableId: string, password?: string): Promise<void> {
  try {
    await api.joinTable(tableId, password);
  } catch (error) {
    if (tableRefusalOf(error).tableId !== tableId) throw error;
  }
}

/** Returns the functions that `createTableActions` needs to get the player a seat. */
export function createSeatRequests(store: Store) {
  const { getState } = store;

  let requestsInFlight = 0;

  const openTables = async () => parseRecords((await api.tables().catch(() => null))?.tables)?.map(mapTable);

  /**
   * Finds the table where the player sits. The service's list leaves out tables with a match, so this also checks the
   * last table that the phone has stored.
   */
  const findOwnTable = async (): Promise<Table | undefined> => {
    const me = getState().user.id;
    const record = await readTableResumeRecord().catch(() => null);
    const lastId = record?.tableId ?? record?.leftId;
    const [last, listed = []] = await Promise.all([lastId ? api.table(lastId).catch(() => null) : null, openTables()]);
    const isMine = ({ status, players }: Table) => status !== 'finished' && players.some(({ id }) => id === me);
    return [mapTable(last?.table), ...listed].find(isMine);
  };

  /** Adds the table where the player sits to an "already seated" refusal, as some services leave it out. */
  const withTableId = async (error: unknown): Promise<unknown> => {
    const { reason, tableId } = tableRefusalOf(error);
    if (reason !== 'seated' || tableId) return error;
    const ownTable = await findOwnTable();
    return ownTable ? new ApiFailure(409, { error: `already_seated:${ownTable.id}` }) : error;
  };

  /**
   * Requests a seat. An earlier request whose response was lost may have given the player a seat that they don't know
   * of. If that seems to be why the service refuses and no match is running there, gives up the old seat and tries
   * again.
   */
  const requestSeat = async <Answer>(
    sendRequest: () => Promise<Answer>,
    isStillSignedIn: () => boolean,
  ): Promise<Answer> => {
    requestsInFlight += 1;
    const tryOnce = async () => {
      const answer = await sendRequest();
      internalStoreState.mayBeSeated = false;
      return answer;
    };
    try {
      return await tryOnce();
    } catch (failure) {
      const error = await withTableId(failure);
      internalStoreState.mayBeSeated ||= refusalOf(error) === null;
      const { tableId } = tableRefusalOf(error);
      if (!tableId || !isStillSignedIn()) throw error;
      if (hasDueLeaveOrResult(store, tableId)) {
        // The result or the leave of that table is still being sent.
        await settleLeave(store);
        return await tryOnce();
      }
      if (!internalStoreState.mayBeSeated) throw error;
      const { table } = await api.table(tableId);
      // Don't give up a seat in a running match: its stake has been paid.
      if (table?.status !== 'waiting' && table?.status !== 'full') throw error;
      await api.leaveTable(tableId, { playId: PLAY_ID_WITHOUT_MATCH });
      return await tryOnce();
    } finally {
      requestsInFlight -= 1;
    }
  };

  /**
   * Finds a table that the service has opened for the player although the response was lost. Returns the id, so that
   * the caller can give up the table. Otherwise, others could sit down there and wait for the player.
   */
  const findUnconfirmedTable = async (name: string, isStillSignedIn: () => boolean): Promise<string | undefined> => {
    while (isStillSignedIn()) {
      const listed = await openTables();
      // Wait for other seat requests. One of them may have opened a table with the same name, or may give up the lost
      // one.
      if (listed && isStillSignedIn() && requestsInFlight === 0) {
        const { user, lobbyTable, game } = getState();
        if (lobbyTable || game) return undefined;
        return listed.find((table) => table.ownerId === user.id && table.name === name)?.id;
      }
      await new Promise((resolve) => setTimeout(resolve, RETRY_MS));
    }
  };

  /**
   * Returns a function that requests a seat, at a new table or an open one. If the player has signed out or is in
   * another table's match when the response arrives, the function gives the seat up again. If the response is lost, it
   * gives up the seat at the table that `findLostTable` finds. Call `prepareSeatRequest` before any `await`, because
   * the seat belongs to the player who is signed in at that moment.
   */
  const prepareSeatRequest = () => {
    const isStillSignedIn = stillSignedInGuard();
    const releaseSeat = seatReleaser(store);
    return async <Answer>(
      sendRequest: () => Promise<Answer>,
      tableOf: (answer: Answer) => unknown,
      findLostTable?: () => Promise<string | undefined>,
    ): Promise<{ answer: Answer; refusal?: undefined } | { answer?: undefined; refusal: ActionResult }> => {
      if (getState().game?.matchOver) getState().leaveGame();
      await settleLeave(store);
      if (!isStillSignedIn()) return { refusal: tableRefusalResult('left') };
      let answer: Answer;
      try {
        answer = await requestSeat(sendRequest, isStillSignedIn);
      } catch (error) {
        // The service may have given the player a seat without their knowing. Give it up, so that nobody waits for them
        // there.
        if (refusalOf(error) === null) void findLostTable?.().then((tableId) => tableId && releaseSeat(tableId));
        return { refusal: isStillSignedIn() ? tableRefusalOf(error) : tableRefusalResult('left') };
      }
      const tableId = tableOf(answer);
      const isAtTable = getState().game?.tableId === tableId;
      if (isStillSignedIn() && (isAtTable || !isInMatch(getState()))) return { answer };
      if (tableId) releaseSeat(String(tableId));
      return { refusal: tableRefusalResult(isStillSignedIn() ? 'playing' : 'left') };
    };
  };

  return { prepareSeatRequest, findUnconfirmedTable };
}
