import { isRecord } from '../src/core/lookup';

/**
 * Everything this service offers or understands beyond what the app requires of any service: where it's sent, its name,
 * and what the app does without it. `--plain` removes all of it and sends the rest in other forms. Authors of other
 * services can adopt whatever is useful to them.
 *
 * - Times in notices and chats include their time zone. Otherwise each phone reads them as its own local time.
 * - A hidden age is sent as 0. If it's missing, the app assumes 25.
 * - If matches have a `playId`, each `matchId` counts once: a phone may report the same result again.
 * - Every refusal gives its reason in `error`: without one, the app assumes that the request may have worked. Only
 *   a 401 for an expired token needs no reason.
 * - Unknown request fields are accepted: the app sends the names below to every service.
 * - An empty list in a match's view is `[]`, never null: the app can't show the table otherwise.
 * - After a renewal, the old refresh token stays valid until the new tokens are first used: if the response gets lost,
 *   the app sends the old one again.
 */
const EXTRAS: readonly [place: string, names: string, without: string][] = [
  ['/v1/', 'idempotency-key', 'a request that the line doubles counts twice'],
  ['/v1/', 'etag', 'a long list comes whole each time, also when nothing in it has changed'],
  ['/ws/', 'permessage-deflate', 'each move brings the whole table unpacked'],
  ['/v1/auth/', 'phone', 'two phones of one player are one: the later word counts, whichever it comes from'],
  ['/v1/chats/', 'clientId', 'a chat is read before a message without an answer goes out again'],
  ['/v1/chats/', 'version', 'an open chat is fetched whole each time'],
  ['/v1/daily/status', 'resetsIn', "the phone's own midnight opens the next reward, and its clock the question"],
  ['/v1/tables', 'playId', 'the time of its start tells one match from the next'],
  ['/v1/tables', 'agoMs', 'whoever leaves without a line leaves when it is back'],
  ['/v1/tables', 'begunElsewhere leftElsewhere', 'a table looks the same on all phones of its player'],
  ['/v1/tables', 'beforeMatch', "the chat of a match begins with the lobby's last lines"],
  ['/v1/tables/:id/ready', 'stake', "the owner's last change of the stake may be missed"],
  ['/v1/games/result', 'matchId playId', "the player's own record tells whether a result has arrived"],
  ['og_join', 'aside agoMs', 'the phone that comes last plays on'],
  ['og_removed:elsewhere', 'type', 'the phone that played before tries to come back'],
  ['og_view', 'pot', 'the prize is reckoned from stake and seats'],
  ['og_error', 'calledOff', "the table's record tells that the match is over"],
];

/**
 * Removes the extras from a request, response or message. One extra has no name to remove: repeating the end of a match
 * to a player who reconnects late. See `tellWord`.
 */
export function withoutExtras<Record>(place: string, record: Record): Record {
  const names = EXTRAS.filter(([at]) => place.startsWith(at)).flatMap(([, names]) => names.split(' '));
  const left = (value: unknown): unknown => {
    if (Array.isArray(value)) return value.map(left);
    if (!isRecord(value)) return value;
    return Object.fromEntries(
      Object.entries(value).flatMap(([name, one]) => (names.includes(name) ? [] : [[name, left(one)]])),
    );
  };
  return left(record) as Record;
}

/** Fields that the app also accepts as text instead of a number, or as 1 and 0 instead of true and false. */
const LOOSE =
  'age ago level chips followers stake maxPlayers unread myAnswer ready isPrivate isVip mine seen read canSpeak'.split(
    ' ',
  );

/**
 * Returns a response as another service might write it and the app must accept it: players' ids as numbers, empty lists
 * as null, and the fields in `LOOSE` in their other form. The settings for calls have only one form.
 */
export function inOtherForm(value: unknown, name = ''): unknown {
  if (Array.isArray(value)) return value.length > 0 ? value.map((one) => inOtherForm(one)) : null;
  if (isRecord(value)) {
    const entries = Object.entries(value).map(([key, one]) => [key, key === 'calls' ? one : inOtherForm(one, key)]);
    return Object.fromEntries(entries);
  }
  if (typeof value === 'number' && LOOSE.includes(name)) return String(value);
  if (typeof value === 'boolean' && LOOSE.includes(name)) return Number(value);
  return typeof value === 'string' && /^\d+$/.test(value) && /id$/i.test(name) ? Number(value) : value;
}

/** Returns the place under which `EXTRAS` lists a message between a match and its players. */
export const placeOf = ({ type, why }: { type?: unknown; why?: unknown }) => `${type}${why ? `:${why}` : ''}`;
