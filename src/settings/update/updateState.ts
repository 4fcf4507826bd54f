import { sameData } from '../../core/store/sameData';
import type { Release } from './release';

/** Milliseconds for which the player can postpone a release. */
export const SNOOZE_MS = 3_600_000;

export type UpdatePhase = 'idle' | 'available' | 'downloading' | 'ready' | 'permission' | 'installing' | 'error';

export interface UpdateState {
  phase: UpdatePhase;
  /** The release that was found. Null only in the phase "idle". */
  release: Release | null;
  received: number;
  total: number;
  /** Path of the downloaded package, once it has been verified. */
  path: string | null;
  /** The text that the player reads in the phase "error". */
  error: string | null;
  /** Whether the phone's network is metered, as mobile data usually is. */
  metered: boolean;
  snoozedCode: number | null;
  snoozedUntil: number;
}

export const initialUpdateState: UpdateState = {
  phase: 'idle',
  release: null,
  received: 0,
  total: 0,
  path: null,
  error: null,
  metered: false,
  snoozedCode: null,
  snoozedUntil: 0,
};

export type AppUpdateAction =
  | { type: 'FOUND'; release: Release; metered: boolean; now: number }
  | { type: 'NONE' }
  | { type: 'DOWNLOAD' }
  | { type: 'PROGRESS'; received: number; total: number }
  | { type: 'DOWNLOADED'; path: string }
  | { type: 'NEED_PERMISSION' }
  | { type: 'INSTALLER_OPENED' }
  | { type: 'FAILED'; message: string; dropFile?: boolean }
  | { type: 'SNOOZE'; now: number };

/** Whether an update is on offer or has failed. A check may still replace it with another release. */
export const isUpdateWaitingForPlayer = ({ phase }: UpdateState): boolean => phase === 'available' || phase === 'error';

export const canSnooze = ({ release }: UpdateState): boolean => release !== null && !release.mandatory;

/** Returns what a retry has to do after a failure. */
export function retryKind({ phase, release, path }: UpdateState): 'install' | 'download' | null {
  if (phase !== 'error' || !release) return null;
  return path ? 'install' : 'download';
}

/** Returns the next state of the update, or the same object if the action doesn't fit the current phase. */
export function reduceUpdate(state: UpdateState, action: AppUpdateAction): UpdateState {
  const { phase, release, path } = state;
  switch (action.type) {
    case 'FOUND':
      return reduceFound(state, action);

    case 'NONE':
      return isUpdateWaitingForPlayer(state)
        ? { ...state, phase: 'idle', release: null, path: null, error: null }
        : state;

    case 'DOWNLOAD':
      if (!release || !isUpdateWaitingForPlayer(state)) return state;
      return { ...state, phase: 'downloading', received: 0, total: release.size, path: null, error: null };

    case 'PROGRESS': {
      if (phase !== 'downloading') return state;
      const received = Math.max(0, action.received);
      const total = action.total > 0 ? action.total : state.total;
      return received === state.received && total === state.total ? state : { ...state, received, total };
    }

    case 'DOWNLOADED':
      if (phase !== 'downloading') return state;
      return { ...state, phase: 'ready', path: action.path, received: state.total, error: null };

    case 'NEED_PERMISSION':
    case 'INSTALLER_OPENED': {
      const next = action.type === 'NEED_PERMISSION' ? 'permission' : 'installing';
      const isInstalling = phase === 'ready' || phase === 'permission' || phase === 'installing' || phase === 'error';
      return path && isInstalling && phase !== next ? { ...state, phase: next, error: null } : state;
    }

    case 'FAILED':
      if (phase === 'idle' || !release) return state;
      return { ...state, phase: 'error', error: action.message, path: action.dropFile ? null : path };

    case 'SNOOZE':
      if (!release || release.mandatory || phase === 'idle') return state;
      return { ...state, phase: 'idle', snoozedCode: release.versionCode, snoozedUntil: action.now + SNOOZE_MS };
  }
}

function reduceFound(
  state: UpdateState,
  { release, metered, now }: Extract<AppUpdateAction, { type: 'FOUND' }>,
): UpdateState {
  if (state.phase !== 'idle' && !isUpdateWaitingForPlayer(state)) return state;
  const { versionCode } = release;
  if (isUpdateWaitingForPlayer(state) && state.release?.versionCode === versionCode) {
    return metered === state.metered && sameData(release, state.release) ? state : { ...state, release, metered };
  }
  if (!release.mandatory && versionCode === state.snoozedCode && now < state.snoozedUntil) {
    return state.phase === 'idle' ? state : { ...state, phase: 'idle' };
  }
  return { ...state, phase: 'available', release, received: 0, total: release.size, path: null, error: null, metered };
}

/** Returns the text that the player reads after a failed download. */
export function downloadErrorText(code: string): string {
  switch (code) {
    case 'E_NETWORK':
      return 'İnternet bağlantısı koptu. Bağlantınızı kontrol edip tekrar deneyin.';
    case 'E_CHECKSUM':
      return 'İndirilen dosya doğrulanamadı. Tekrar deneyin.';
    case 'E_STORAGE':
      return 'Telefonda yeterli boş yer yok. Biraz yer açıp tekrar deneyin.';
    case 'E_BUSY':
      return 'İndirme zaten sürüyor.';
    default:
      return 'Güncelleme indirilemedi. Tekrar deneyin.';
  }
}
