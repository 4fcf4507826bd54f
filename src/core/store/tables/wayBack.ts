import { plainStore } from '../../../platform/plainStore';
import { isRecord } from '../../lookup';

const RESUME_KEY = '@pavra/resume_v1';

/** Where the player sat, and when. */
export interface ResumeRecord {
  at: number;
  userId?: string;
  /** Null since they have got up, or gone on with another phone. */
  tableId: string | null;
  /** Where that was: the service may still have them there. */
  leftId?: string;
  /** The player was in a match that the service plays, or ready for the next one. */
  plays?: boolean;
}

/** Where the player sits, in whichever window. */
export const readWayBack = (): Promise<ResumeRecord | null> => plainStore.get(RESUME_KEY).then(parse);

export const keepWayBack = (record: ResumeRecord): Promise<boolean> =>
  plainStore.set(RESUME_KEY, JSON.stringify(record));

function parse(text: string | null): ResumeRecord | null {
  try {
    const record: unknown = JSON.parse(text ?? 'null');
    return isRecord(record) && typeof record.at === 'number' ? (record as unknown as ResumeRecord) : null;
  } catch {
    return null;
  }
}
