import { refusalOf } from '../../service/refusal';
import type { ActionResult, TableEntryFailure } from '../storeTypes';

const FAIL_TEXTS: Record<Exclude<TableEntryFailure, 'left'>, string> = {
  chips: 'Çipin bu masa ücreti için yetmiyor.',
  password: 'Şifre hatalı.',
  closed: 'Bu masa kapanmış.',
  full: 'Masa dolu.',
  seated: 'Zaten açık bir masan var. Aynı anda tek masada oturabilirsin.',
  playing: 'Sürmekte olan bir oyunun var. Önce onu bitir.',
  missing: 'Masaya şu an girilemedi. Tekrar dene.',
  error: 'Masaya şu an girilemedi. Tekrar dene.',
};

export const tableFailText = (reason: string | undefined): string =>
  FAIL_TEXTS[reason as keyof typeof FAIL_TEXTS] ?? FAIL_TEXTS.error;

export const tableRefusalResult = (reason: TableEntryFailure, tableId?: string): ActionResult => ({
  ok: false,
  reason,
  ...(tableId && { tableId }),
});

/**
 * Returns why a request at a table failed, based on the codes and the status of the service's refusal. If the service
 * hasn't refused it, returns "error".
 */
export function tableFailFromError(error: unknown): TableEntryFailure {
  const refusal = refusalOf(error);
  if (!refusal) return 'error';
  if (refusal.says('already_seated')) return 'seated';
  if (refusal.says('password')) return 'password';
  if (refusal.says('insufficient') || refusal.code === 'chips') return 'chips';
  if (refusal.says('table_full')) return 'full';
  const isGone = refusal.status === 404 || refusal.status === 409;
  return isGone || refusal.says('table_unavailable', 'not_found') ? 'closed' : 'error';
}

/**
 * Converts a failed request to a refusal. For a player who is already seated, the service may add the table's id after
 * a colon.
 */
export function tableRefusalOf(error: unknown): ActionResult {
  const reason = tableFailFromError(error);
  const seatedAt = /already_seated:(\S+)/.exec(refusalOf(error)?.text ?? '')?.[1];
  return tableRefusalResult(reason, reason === 'seated' ? seatedAt : undefined);
}
