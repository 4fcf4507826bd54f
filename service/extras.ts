import { isRecord } from '../src/core/lookup';

/**
 * What this service offers beyond what the app requires of any service. Each entry says where an extra is sent, what
 * it's called, and what happens without it. With `--plain`, the service leaves out all extras and writes the rest of
 * its responses in other valid forms.
 *
 * Authors of other services can adopt whichever extras are useful to them. They should also know these rules:
 *
 * - Times in notices and chats include their time zone. Otherwise each phone reads them as its own local time.
 * - A hidden age is sent as 0. If it's missing, the app assumes 25.
 * - If matches have a `playId`, each `matchId` counts only once, because a phone may report the same result again.
 * - Every refusal gives its reason in `error`. Without a reason, the app assumes that the request may have worked. Only
 *   the statuses 401 and 413 need none.
 * - Unknown request fields are accepted, because the app sends the fields below to every service.
 * - An empty list in a match's view is `[]`, never null. Otherwise the app may be unable to show the table.
 * - After a renewal, the old refresh token stays valid, because the app sends it again if the response gets lost. Here,
 *   it's valid until the new tokens are first used. Other services should accept it for at least a minute.
 */
const EXTRAS: readonly [place: string, names: string, without: string][] = [
  ['/v1/', 'idempotency-key', 'a request that the network duplicates counts twice'],
  ['/v1/', 'etag', 'long lists are sent in full each time, even if nothing in them has changed'],
  ['/ws/', 'permessage-deflate', 'each move sends the whole table uncompressed'],
  ['/v1/auth/', 'phone', "a player's phones can't be told apart: the latest request counts, whichever phone sent it"],
  ['/v1/chats/', 'clientId', 'the app reloads the chat before it resends a message that got no response'],
  ['/v1/chats/', 'version', 'an open chat is loaded in full each time'],
  ['/v1/daily/status', 'resetsIn', "the next reward opens at the phone's midnight, the daily question by its clock"],
  ['/v1/tables', 'playId', 'matches are told apart by their start times'],
  ['/v1/tables', 'agoMs', 'a player who leaves while offline counts as leaving when the connection is back'],
  ['/v1/tables', 'begunElsewhere leftElsewhere', "a table looks the same on all of a player's phones"],
  ['/v1/tables', 'beforeMatch', "the chat of a match begins with the lobby's last messages"],
  ['/v1/tables/:id/ready', 'stake', "a player may miss the owner's last change of the stake"],
  ['/v1/games/result', 'matchId playId', "the app checks the player's own record to see whether a result has arrived"],
  ['og_join', 'aside agoMs', 'the phone that joins last continues the match'],
  ['og_removed:elsewhere', 'type', 'the phone that was playing until then tries to rejoin'],
  ['og_view', 'pot', 'the app calculates the prize from the stake and the seats'],
  ['og_error', 'calledOff', "the app learns from the table's record that the match is over"],
];

/**
 * Removes the extra fields from a request, response or message. Another extra is that players who return late get the
 * end of their match. `sendMatchEndToPlayer` leaves that out itself.
 */
export function withoutServiceExtras<Record>(place: string, record: Record): Record {
  const names = EXTRAS.filter(([prefix]) => place.startsWith(prefix)).flatMap(([, names]) => names.split(' '));
  const strip = (value: unknown): unknown => {
    if (Array.isArray(value)) return value.map(strip);
    if (!isRecord(value)) return value;
    return Object.fromEntries(
      Object.entries(value).flatMap(([name, one]) => (names.includes(name) ? [] : [[name, strip(one)]])),
    );
  };
  return strip(record) as Record;
}

/** Fields that the app also accepts as text instead of a number, or as 1 and 0 instead of true and false. */
const LOOSE_FIELDS =
  'age ago level chips followers stake maxPlayers unread myAnswer ready isPrivate isVip mine seen read canSpeak'.split(
    ' ',
  );

/**
 * Returns a response with other types, which the app must accept, too: numeric ids as numbers, empty lists as null, and
 * the fields in `LOOSE_FIELDS` in their other form. The settings for calls have only one form.
 */
export function withEquivalentJsonTypes(value: unknown, name = ''): unknown {
  if (Array.isArray(value)) return value.length > 0 ? value.map((one) => withEquivalentJsonTypes(one)) : null;
  if (isRecord(value)) {
    const entries = Object.entries(value).map(([key, one]) => [
      key,
      key === 'calls' ? one : withEquivalentJsonTypes(one, key),
    ]);
    return Object.fromEntries(entries);
  }
  if (typeof value === 'number' && LOOSE_FIELDS.includes(name)) return String(value);
  if (typeof value === 'boolean' && LOOSE_FIELDS.includes(name)) return Number(value);
  return typeof value === 'string' && /^\d+$/.test(value) && /id$/i.test(name) ? Number(value) : value;
}

/** Returns the `place` in `EXTRAS` for a WebSocket message, such as "og_removed:elsewhere". */
export const socketMessageTypeWithReason = ({ type, why }: { type?: unknown; why?: unknown }) =>
  `${type}${why ? `:${why}` : ''}`;
