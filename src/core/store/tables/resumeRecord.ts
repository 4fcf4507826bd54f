import { unencryptedStore } from '../../../platform/unencryptedStore';
import { isRecord } from '../../lookup';

const RESUME_KEY = '@pavra/resume_v1';

/** The table where the player sat, and when. */
export interface ResumeRecord {
  at: number;
  userId?: string;
  /** Null once the player has left the table or continued on another phone. */
  tableId: string | null;
  /** The table that they left. The service may still have them seated there. */
  leftId?: string;
  /** The player was in a match with `online` set (see `CurrentGame`), or ready for the next one. */
  plays?: boolean;
}

/** Reads where the player sits or last sat, in any window of the browser. */
export const readResumeRecord = (): Promise<ResumeRecord | null> => unencryptedStore.get(RESUME_KEY).then(parse);

export const saveResumeRecord = (record: ResumeRecord): Promise<boolean> =>
  unencryptedStore.set(RESUME_KEY, JSON.stringify(record));

function parse(text: string | null): ResumeRecord | null {
  try {
    const record: unknown = JSON.parse(text ?? 'null');
    return isRecord(record) && typeof record.at === 'number' ? (record as unknown as ResumeRecord) : null;
  } catch {
    return null;
  }
}
