/*
 * Opens the card for the end of a match with any outcome, chosen by a button or by the address.
 * The chosen ending is the single source: the card's rows are computed from it during render,
 * while an effect writes the matching view, end and result to the game session store. Closing the
 * card clears the ending, and the effect's cleanup puts the store back to its initial state.
 */
import { useEffect, useState } from 'react';
import { resolveAvatarUrl } from '../../core/avatarAddress';
import { GAME_KEYS, GAMES, type GameKey, isNewGame } from '../../core/catalog';
import { initialGameSession, useGameSession } from '../../core/service/gameSession';
import type { SeatView } from '../../games/engine';
import { GAME_THEME } from '../../table/gameLooks';
import { MatchEndCard, type MatchEndRowData } from '../../table/match/MatchEndCard';
import { PrimaryButton } from '../../ui/Buttons';
import { devGalleryParams } from './galleryAddress';

/**
 * Seat 0 is the player's own; the order must stay aligned with the seat numbers used for the rows.
 */
const NAMES =
  'Sen,Abdurrahman Gazioğlu,Misafir 4419,Zeynep,Elif Yıldız,Can,Mehmet Ali Karahanoğlu,Derya,Okan,Selin'.split(',');
const PAYOUTS = { win: 18_000, draw: 0, lose: -500 };

interface Ending {
  game: GameKey;
  outcome: keyof typeof PAYOUTS;
  people: number;
  /**
   * Number of rows from the top that are marked as winning; ignored in a draw.
   */
  winners: number;
}

/** Returns the match end that the address selects, as in /#gallery&end=pisti&outcome=lose&people=4&winners=2 */
const requestedEnding = (): Ending | null =>
  devGalleryParams.end
    ? {
        game: devGalleryParams.end as GameKey,
        outcome: (devGalleryParams.outcome ?? 'win') as Ending['outcome'],
        people: Number(devGalleryParams.people ?? 4),
        winners: Number(devGalleryParams.winners ?? 1),
      }
    : null;

/** The card at the end of a match, for the games that use it. */
export function DevMatchEndGallery() {
  // The function itself is passed, so the address is read only on the first render and a closed
  // card doesn't reopen.
  const [shown, setShown] = useState(requestedEnding);
  const [people, setPeople] = useState(4);
  // When one ending replaces another, React runs the cleanup before the new effect, so the store
  // is reset first and nothing from the previous ending remains.
  useEffect(() => {
    if (shown) endMatch(shown);
    return () => useGameSession.setState(initialGameSession());
  }, [shown]);
  const close = () => setShown(null);
  return (
    <>
      <PrimaryButton title={`${people} people`} onPress={() => setPeople(people === 10 ? 2 : people + 2)} />
      {GAME_KEYS.filter(isNewGame).flatMap((game) =>
        (['win', 'lose', 'draw'] as const).map((outcome) => (
          <PrimaryButton
            key={game + outcome}
            title={`${GAMES[game].name}: ${outcome}`}
            onPress={() => setShown({ game, outcome, people, winners: 1 })}
          />
        )),
      )}
      {shown ? (
        <MatchEndCard
          rows={rowsOf(shown)}
          sides={shown.game === 'gece' || shown.game === 'casus'}
          subtitle={devGalleryParams.subtitle ?? '51 puana kadar oynandı'}
          accent={GAME_THEME[shown.game].main}
          onLobby={close}
          onClose={close}
        />
      ) : null}
    </>
  );
}

/** Creates the card's rows. After a loss, the player's own seat comes last. */
function rowsOf({ outcome, people, winners }: Ending): MatchEndRowData[] {
  const seats = Array.from({ length: people }, (_, seat) => seat);
  // Moves seat 0 to the end: [0, 1, 2, 3] becomes [1, 2, 3, 0]. The assertion holds only with at
  // least one person.
  if (outcome === 'lose') seats.push(seats.shift()!);
  // Points fall by 12 per row, not per seat: 151, 139, 127 and so on.
  return seats.map((seat, index) => ({
    name: NAMES[seat],
    value: `${151 - 12 * index} puan`,
    win: outcome !== 'draw' && index < winners,
    me: seat === 0,
    seats: [seat],
  }));
}

function endMatch({ outcome, people }: Ending) {
  const players = NAMES.map((name, seat) => ({
    id: `u${seat}`,
    name,
    avatarUrl: resolveAvatarUrl({ id: `u${seat}`, gender: seat % 2 ? 'M' : 'F' }),
  }));
  // The summary gives every listed seat this one outcome; the player's own result is in the outer
  // outcome field.
  const otherOutcome = outcome === 'draw' ? 'draw' : 'lose';
  // The view holds all ten players, while the summary lists only as many as take part.
  useGameSession.setState({
    view: { players } as unknown as SeatView,
    end: {
      outcome,
      summary: { players: players.slice(0, people).map((_, seat) => ({ seat, outcome: otherOutcome })) },
    },
    result: { ok: true, progress: null, table: { payout: PAYOUTS[outcome] }, chips: null },
  });
}
