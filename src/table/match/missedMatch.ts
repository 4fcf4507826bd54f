import { AppAlert } from '../../core/alert';
import { OG_URL } from '../../core/buildConfig';
import { GAME_KEYS } from '../../core/catalog';
import { isRecord, seatsOf } from '../../core/lookup';
import {
  type MatchEndRecord,
  type MatchResultRecord,
  OnlineConnection,
  onlineAuth,
} from '../../core/service/onlineConnection';
import { useAppStore } from '../../core/store';
import { stillSignedInGuard } from '../../core/store/staleResponses';
import { handleLostSeat } from '../../core/store/tables/lostSeat';
import type { SeatView } from '../../games/engine';
import { afterFullScreenCall } from '../../voice/callStore';
import { outcomeHeading, payoutLine } from './MatchEndCard';

const TIMEOUT_MS = 30_000;

/**
 * Tells the player what happened to their match while they were away: how it ended, that it was called off, or that
 * they have lost the seat. Asks the service first, because the match may still be running, or the player may already
 * have seen its end.
 */
export function showMissedMatchEnd(tableId: string): void {
  const isStillSignedIn = stillSignedInGuard();
  let view: SeatView | null = null;
  let end: MatchEndRecord | null = null;
  const connection = new OnlineConnection(
    OG_URL,
    onlineAuth,
    tableId,
    {
      onView: (newView) => {
        view = newView;
        if (!newView.matchOver) hangUp();
      },
      onEnd: (record) => {
        end = record;
      },
      onResult: (result) => {
        hangUp();
        afterFullScreenCall(() => end && isStillSignedIn() && showEnd(view, end, result));
      },
      onRemoved: (reason) => {
        hangUp();
        if (reason !== 'away') return;
        afterFullScreenCall(() => isStillSignedIn() && handleLostSeat(useAppStore, reason, () => {}));
      },
      onStatus: (status, _info, isCalledOff) => {
        if (status === 'error' || status === 'waiting') hangUp();
        if (isCalledOff) {
          afterFullScreenCall(
            () => isStillSignedIn() && AppAlert.alert('Maçın yarıda kaldı', 'Masa ücretin iade edildi.'),
          );
        }
      },
    },
    // With `aside`, this connection doesn't take the match away from another window that is playing it.
    { games: GAME_KEYS, aside: true },
  );
  const timer = setTimeout(hangUp, TIMEOUT_MS);
  connection.start();

  function hangUp() {
    clearTimeout(timer);
    connection.stop();
  }
}

function showEnd(view: SeatView | null, { outcome, summary }: MatchEndRecord, result: MatchResultRecord): void {
  const winners = (summary?.players ?? [])
    .filter((player) => player.outcome === 'win')
    .map(({ seat }) => nameOf(view, seat));
  const namesWinners = outcome !== 'win' && winners.length > 0 && winners.every(Boolean);
  const label = winners.length > 1 ? 'Kazananlar' : 'Kazanan';
  const lines = [
    'Sen yokken maçın bitti.',
    ...(namesWinners ? [`${label}: ${winners.join(', ')}`] : []),
    payoutLine(outcome, result).text,
  ];
  AppAlert.alert(outcomeHeading(outcome).text, lines.join('\n'));
}

function nameOf(view: object | null, seat: number): string {
  const player = seatsOf({ ...view })[seat];
  return isRecord(player) && typeof player.name === 'string' ? player.name : '';
}
