import { create } from 'zustand';
import type { ReportCategory, ReportContextKind } from '../reportReasons';
import { apiRequest } from './http';
import { ApiFailure, refusalOf } from './refusal';

export interface ReportablePlayer {
  id: string;
  name?: string;
  avatarUrl?: string | null;
}

interface ReportSheetState {
  /**
   * The players who can be reported; empty while the sheet is closed. If there are several, the player first chooses
   * one of them.
   */
  people: readonly ReportablePlayer[];
  context: ReportContextKind;
  /** Id of the message, table or call that the report is about, or the address of a photo. Empty if there is none. */
  refId: string;
  suggested: ReportCategory | null;
}

export const useReportSheet = create<ReportSheetState>()(() => ({
  people: [],
  context: 'profile',
  refId: '',
  suggested: null,
}));

interface ReportOptions {
  refId?: string;
  suggested?: ReportCategory;
}

export function openReport(
  target: ReportablePlayer | null | undefined,
  context: ReportContextKind,
  { refId = '', suggested }: ReportOptions = {},
): void {
  if (target?.id) useReportSheet.setState({ people: [target], context, refId, suggested: suggested ?? null });
}

/** Opens the report sheet for a table. If there are several people, the player first chooses whom to report. */
export const openTableReport = (people: readonly ReportablePlayer[], refId: string): void =>
  useReportSheet.setState({ people, context: 'table', refId, suggested: null });

export const closeReport = (): void => useReportSheet.setState({ people: [], refId: '', suggested: null });

export interface ReportRequest {
  category: ReportCategory;
  context: ReportContextKind;
  note?: string;
  ref?: string;
}

export type ReportAnswer = { ok: true } | { ok: false; error: string };

export async function sendReport(playerId: string, body: ReportRequest): Promise<ReportAnswer> {
  try {
    const path = `/v1/users/${encodeURIComponent(playerId)}/report`;
    await apiRequest(path, { method: 'POST', body: JSON.stringify(body) });
    return { ok: true };
  } catch (error) {
    return { ok: false, error: refusalText(error) };
  }
}

function refusalText(error: unknown): string {
  if (!(error instanceof ApiFailure)) return 'İnternet bağlantısı yok. Tekrar dene.';
  const status = refusalOf(error)?.status;
  if (status === 429) return 'Kısa sürede çok fazla şikayet gönderdin. Biraz sonra tekrar dene.';
  if (status === 404) return 'Bu kullanıcı bulunamadı.';
  return 'Şikayet gönderilemedi. Tekrar dene.';
}
