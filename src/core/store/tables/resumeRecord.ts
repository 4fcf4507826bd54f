import { unencryptedStore } from '../../../platform/unencryptedStore';
import { isRecord } from '../../lookup';

const RESUME_KEY = '@pavra/resume_v1';

/** The table where the player sat, and when. */
export interface TableResumeRecord {
  at: number;
  userId?: string;
  /** Null if the player was neither in a lobby nor in a running match. */
  tableId: string | null;
  /** The last table, if `tableId` is null. The service may still have the player seated there. */
  leftId?: string;
  /** The player was in a match with `online` set (see `CurrentGame`), or ready for the next one. */
  plays?: boolean;
}

/** Reads the latest record, which may be from another window of the browser. */
export const readTableResumeRecord = (): Promise<TableResumeRecord | null> =>
  unencryptedStore.get(RESUME_KEY).then(parse);

export const saveTableResumeRecord = (record: TableResumeRecord): Promise<boolean> =>
  unencryptedStore.set(RESUME_KEY, JSON.stringify(record));

function parse(text: string | null): TableResumeRecord | null {
  try {
    const record: unknown = JSON.parse(text ?? 'null');
    return isRecord(record) && typeof record.at === 'number' ? (record as unknown as TableResumeRecord) : null;
  } catch {
    return null;
  }
}
