/*
 * Checks what one seat of a Gece match sees, hears and can do: texts, sounds, announcements, chat
 * and moves. `see` builds a match state with fixed roles and turns it into the view of a seat. The
 * text and sound functions take such a view directly, while hooks and components are rendered with
 * it, under fake timers where a delay matters. Game actions end in `sent`, where a test answers
 * them in the order it needs.
 */
import { AccessibilityInfo } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { CALLS_OFF, useCallConfig } from '../../core/callConfig';
import { installFakeService } from '../../core/service/fakeService';
import type { ActionResult } from '../../core/store/storeTypes';
import { seededRng } from '../random';
import { GeceCenter } from './GeceCenter';
import { GeceTable } from './GeceTable';
import { type GeceState, newGeceMatch } from './rules/match';
import type { GeceRole } from './rules/roles';
import { type GeceView, geceVampiresLeft, geceViewFor, legalFromView } from './rules/view';
import { geceClock, geceCues } from './sounds';
import { useGeceMoves } from './useGeceMoves';
import { useSpoilerFreeView } from './useSpoilerFreeView';
import {
  briefActionBarTexts,
  chosenTargetSeat,
  getActionBarTexts,
  getSpokenSeatLabel,
  nightNews,
  phaseHint,
  phaseTag,
  roleHint,
  seatSub,
} from './viewTexts';

/**
 * Every action sent during a test, in order, with the function that resolves its promise. An
 * action stays pending until the test calls `answer`.
 */
const sent: { action: object; answer: (result: ActionResult) => void }[] = [];
jest.mock('../../core/service/gameSession', () => ({
  ...jest.requireActual('../../core/service/gameSession'),
  sendGameAction: (action: object) => new Promise((answer) => sent.push({ action, answer })),
}));

beforeEach(() => {
  // Emptied in place, because the mock keeps pushing to this same array.
  sent.length = 0;
  // `true` replaces the whole state instead of merging, so the `ready` flag that the chat test
  // sets doesn't leak into later tests.
  useCallConfig.setState(CALLS_OFF, true);
});

/**
 * The index is the seat, here and in `NAMES`: seats 0 and 1 are the vampires Ali and Ayşe, and
 * seat 4 is the hunter İrem. The expected texts below depend on this order.
 */
const ROLES: GeceRole[] = ['vampire', 'vampire', 'doctor', 'seer', 'hunter', 'villager', 'villager'];
const NAMES = ['Ali', 'Ayşe', 'Can', 'Ece', 'İrem', 'Mert', 'Oya'];

/** Returns the view of one seat in a match where the players in `dead` have died. */
function see(seat: number, changes: Partial<GeceState>, dead: number[] = []): GeceView {
  const seats = NAMES.map((name) => ({ id: name, name, avatarUrl: null, isBot: false, level: 1, isVip: false }));
  const setup = { seats, options: { extended: 1 }, tableId: 't', tableName: 'Masa', stake: 0 };
  const match = newGeceMatch(setup, seededRng(1), 0);
  const players = match.players.map((player, index) => {
    const isDead = dead.includes(index);
    const death = isDead ? { cause: 'night' as const, round: 1 } : null;
    return { ...player, role: ROLES[index], dead: isDead, death };
  });
  // `changes` comes last so that a test can override anything set here, such as `round: 0` while
  // the roles are dealt. The roles that the match dealt have already been replaced by `ROLES`.
  return geceViewFor({ ...match, round: 1, players, ...changes }, seat);
}

/**
 * The index is the player who chooses and the value is the chosen seat. The list is filled with
 * null up to one entry per player: `picks(null, 5)` gives [null, 5, null, null, null, null, null],
 * so only Ayşe has chosen, and she chose Mert.
 */
const picks = (...chosen: (number | null)[]) => [...chosen, ...NAMES.map(() => null)].slice(0, NAMES.length);
const victim = { lastNight: { round: 1, victim: 5 } };

test.each([
  ['a vampire with a friend', see(0, { phase: 'night', picks: picks(null, 5) }), ['Kurbanını seç', 'Ayşe → Mert']],
  ['a vampire who has chosen', see(0, { phase: 'night', picks: picks(6) }), ['Kurbanın: Oya', 'Ayşe → seçmedi']],
  ['a lone vampire', see(0, { phase: 'night' }, [1]), ['Kurbanını seç', 'Seçmezsen kurban rastgele olur']],
  [
    'a doctor who protected themselves last night',
    see(2, { phase: 'night', lastProtect: 2 }),
    ['Korumak için birine dokun', 'Dün kendini korudun; bu gece olmaz'],
  ],
  [
    'a seer who has learnt a role',
    see(3, { phase: 'night', seerLog: [{ round: 1, seat: 0, role: 'vampire' }] }),
    ['Bakmak için birine dokun', 'Son öğrendiğin: Ali · Vampir'],
  ],
  ['a villager', see(5, { phase: 'night' }), ['Köy uyuyor', 'Gözlerini kapat, sabahı bekle']],
  ['a dead player at night', see(5, { phase: 'night' }, [5]), ['Elendin', 'Geceyi izliyorsun']],
  ['a voter', see(5, { phase: 'vote', votes: picks(5, 5, null, 0) }), ['Oyunu ver', '3/7 kişi oy verdi · Önde: Sen']],
  ['a dead player during the vote', see(5, { phase: 'vote' }, [5]), ['Oylama sürüyor', '0/6 kişi oy verdi']],
  ['the hunter', see(4, { phase: 'hunter' }, [4]), ['Yanına birini al', 'Seçmezsen kimseyi almazsın']],
  ['a player who waits for the hunter', see(5, { phase: 'hunter' }, [4]), []],
])('the bar shows only what matters to %s', (_who, view, texts) => {
  // There is no bar for a player who waits for the hunter, so null becomes an empty object and the
  // expected list is empty.
  const { title, sub } = getActionBarTexts(view, chosenTargetSeat(view)) ?? {};
  expect([title, sub].filter(Boolean)).toEqual(texts);
});

test('the bar shows how many players lead the vote if their names would be too small to read', () => {
  const tied = (...votes: number[]) =>
    briefActionBarTexts(see(6, { phase: 'vote', votes: picks(...votes) }), null, 40)?.sub;
  // This line has 35 characters and fits into 40, so nothing is shortened.
  expect(tied(1, 0)).toBe('2/7 kişi oy verdi · Önde: Ali, Ayşe');
  // At 45 characters the line is over 40, but still within the tolerated 1.2 × 40 = 48, so the
  // names stay.
  expect(tied(1, 2, 3, 0)).toBe('4/7 kişi oy verdi · Önde: Ali, Ayşe, Can, Ece');
  // Six names would make 57 characters, more than 48, so the number of leaders replaces them.
  expect(tied(1, 2, 3, 4, 5, 0)).toBe('6/7 kişi oy verdi · Önde: 6 kişi');
});

test.each([
  [see(0, { phase: 'role', round: 0 }), 'OYUN BAŞLIYOR', 'Rolüne bak, kimseye söyleme', 'Köye gece çöküyor…'],
  [see(0, { phase: 'morning', ...victim }, [5]), 'GÜN 1 · SABAH', 'Mert bu gece öldü', 'Dün gece Mert öldü'],
  [
    see(5, { phase: 'morning', ...victim }, [5]),
    'GÜN 1 · SABAH',
    'Bu gece vampirler seni seçti',
    'Dün gece vampirler seni seçti',
  ],
  [see(0, { phase: 'night' }), 'GECE 1', 'Arkadaşlarınla bir kurban seç', 'İlk gece: herkes rolünü gizli tutsun'],
  [see(0, { phase: 'night' }, [1]), 'GECE 1', 'Bir kurban seç', 'İlk gece: herkes rolünü gizli tutsun'],
  [see(9, { phase: 'night' }), 'GECE 1', 'Köy uyuyor… sabahı bekle', 'İlk gece: herkes rolünü gizli tutsun'],
])('the header and the news describe the phase: case %#', (view, tag, hint, news) => {
  // Seat 9 belongs to nobody, so that case is somebody who only watches. They get the hint of a
  // sleeping village and not the one for eliminated players, because `isOut` requires a role.
  expect([phaseTag(view), phaseHint(view), nightNews(view).text]).toEqual([tag, hint, news]);
});

test('only a vampire who has friends is told about them', () => {
  // With Ayşe dead, the pack has one member left, and the hint must not mention friends.
  const hint = (dead?: number[]) => roleHint(see(0, { phase: 'role' }, dead), 'vampire');
  expect([hint(), hint([1])]).toEqual([
    'Gece arkadaşlarınla bir kurban seç. Gündüz köylü gibi davran.',
    'Gece bir kurban seç. Gündüz köylü gibi davran.',
  ]);
});

test('a seat shows what matters most about it', () => {
  const subs = (view: GeceView) => view.seats.map(({ seat }) => seatSub(view, seat).sub);
  // Ali's own role is not written under his seat, but his friend's is. A dead player's role is put
  // in the past tense.
  expect(subs(see(0, { phase: 'night', picks: picks(6, 5) }, [3]))).toEqual([
    null,
    'Vampir',
    null,
    'Gözcü’ydü',
    null,
    'arkadaşın seçti',
    'senin seçimin',
  ]);
  // The doctor has chosen their own seat. Last night's choice is marked too, since it can't be
  // protected again.
  expect(subs(see(2, { phase: 'night', lastProtect: 5, picks: picks(null, null, 2) }))).toEqual([
    null,
    null,
    'koruyorsun',
    null,
    null,
    'dün korudun',
    null,
  ]);
  // Seats 0, 1 and 6 have two votes each and all lead. Seat 6 is also the player's own vote, and
  // that caption takes precedence over the one for leaders.
  expect(subs(see(5, { phase: 'vote', votes: picks(1, 0, 1, 0, 6, 6) }))).toEqual([
    'en çok oy',
    'en çok oy',
    null,
    null,
    null,
    null,
    'senin oyun',
  ]);
  const night = see(2, { phase: 'night', lastProtect: 5 }, [6]);
  // Mert was protected last night, so he is not a legal target and his label names no action.
  const labels = [0, 2, 5, 6].map((seat) => getSpokenSeatLabel(night, legalFromView(night), seat));
  expect(labels).toEqual(['Ali: koru', 'Sen: koru', 'Mert', 'Oya, elendi']);
});

test('a phase is heard before its events, and the clock ticks only for players who have to choose', () => {
  const view = see(0, { phase: 'morning' });
  const death = { kind: 'death', seat: 5, cause: 'night', role: 'villager' };
  const played = (...events: { kind: string }[]) =>
    geceCues(view, view, events).map(({ name, at = 0 }) => `${name} ${at}`);
  // The list keeps the order of the events; only `at` makes the phase sound first. Without a phase
  // sound, the death is heard at once.
  expect(played(death, { kind: 'phase', phase: 'morning' } as { kind: string })).toEqual(['toll 700', 'day 0']);
  expect(played(death)).toEqual(['toll 0']);
  const ticks = (seat: number, changes: Partial<GeceState>, dead?: number[]) =>
    geceClock(see(seat, changes, dead)) !== null;
  // The last case is true although the hunter is dead: the hunter chooses after dying, so
  // `geceClock` doesn't ask for a living player in that phase.
  expect([
    ticks(0, { phase: 'night' }),
    ticks(0, { phase: 'night', picks: picks(5) }),
    ticks(5, { phase: 'night' }),
    ticks(5, { phase: 'vote' }),
    ticks(5, { phase: 'vote' }, [5]),
    ticks(4, { phase: 'hunter' }, [4]),
  ]).toEqual([true, false, false, true, false, true]);
});

/**
 * What the hook returned in the latest render, for the test to read after each `act`.
 */
let revealedView!: GeceView;
function RevealedTable({ view }: { view: GeceView }) {
  revealedView = useSpoilerFreeView(view);
  return null;
}

test.each<[string, number, Partial<GeceState>, string, number]>([
  [
    'a vampire is voted out',
    1,
    { phase: 'reveal', reveal: { round: 1, cause: 'vote', seat: 1, tally: [] } },
    'Vampir’di',
    1,
  ],
  ['the doctor dies', 2, { phase: 'morning', lastNight: { round: 1, victim: 2 } }, 'Doktor’du', 2],
])(
  'when %s, the seat and the number of vampires reveal the role only after the card has turned',
  async (_what, seat, changes, role, left) => {
    jest.useFakeTimers();
    let table!: ReactTestRenderer;
    await act(async () => {
      table = create(<RevealedTable view={see(5, changes, [seat])} />);
    });
    const shownTexts = () => [seatSub(revealedView, seat).sub, geceVampiresLeft(revealedView)];
    // The two checks enclose the moment of the reveal: the role is still hidden after 1100 ms and
    // visible after 1200 ms. A change to the covered time or to the duration of the flip can
    // therefore break this test.
    await act(async () => jest.advanceTimersByTime(1100));
    // The count is still 2 even if a vampire was voted out, since a lower number would give the
    // role away.
    expect(shownTexts()).toEqual(['elendi', 2]);
    await act(async () => jest.advanceTimersByTime(100));
    expect(shownTexts()).toEqual([role, left]);
    // Unmount before the real timers return, so that effects clear their timers with the same fake
    // clock that started them.
    await act(async () => table.unmount());
    jest.useRealTimers();
  },
);

test('reads out a choice at night without repeating the text below it', async () => {
  jest.useFakeTimers();
  const announce = jest.mocked(AccessibilityInfo.announceForAccessibility);
  const announced = async () => {
    await act(async () => jest.advanceTimersByTime(400));
    // `splice(0)` also empties the record, so each call returns only what was announced since the
    // previous one.
    return announce.mock.calls.splice(0).flat();
  };
  announce.mockClear();
  const night = (picked: number | null) => (
    <GeceTable view={see(2, { phase: 'night', picks: picks(null, null, picked) })} />
  );
  let table!: ReactTestRenderer;
  await act(async () => {
    table = create(night(null));
  });
  expect(await announced()).toEqual(expect.arrayContaining(['Korumak için birine dokun', 'Kendini de koruyabilirsin']));
  await act(async () => table.update(night(0)));
  // The line below the title is the same as before the choice, so only the new title is read out.
  expect(await announced()).toEqual(['Koruyorsun: Ali']);
  await act(async () => table.unmount());
  jest.useRealTimers();
});

test('the latest messages appear between the seats by day and during the vote, and all messages in the open chat', async () => {
  jest.useFakeTimers();
  const messages = ['Selam', 'Gözcüyüm, Can temiz', 'Yalan'].map((text, id) => ({ id: `${id}`, name: 'Ece', text }));
  installFakeService({ 'GET /v1/tables/t/chat': { json: { messages } } });
  useCallConfig.setState({ table: { ...useCallConfig.getState().table, ready: true } });
  let table!: ReactTestRenderer;
  const shownMessages = () =>
    messages.map(({ text }) => text).filter((text) => JSON.stringify(table.toJSON()).includes(text));
  await act(async () => {
    table = create(<GeceTable view={see(5, { phase: 'night' })} />);
  });
  expect(shownMessages()).toEqual([]);
  for (const view of [see(5, { phase: 'day' }), see(5, { phase: 'vote' }, [5]), see(5, { phase: 'vote' })]) {
    await act(async () => table.update(<GeceTable view={view} />));
    // The oldest message, "Selam", is left out. The three views cover the day and the vote, the
    // latter for a dead and for a living player.
    expect(shownMessages()).toEqual(['Gözcüyüm, Can temiz', 'Yalan']);
  }
  await act(async () => table.root.findByProps({ accessibilityLabel: 'Masa sohbeti' }).props.onPress());
  expect(shownMessages()).toHaveLength(3);
  // The chat was opened during the vote, but its messages must not stay on the table in the
  // hunter's phase.
  await act(async () => table.update(<GeceTable view={see(5, { phase: 'hunter' }, [4])} />));
  expect(shownMessages()).toEqual([]);
  await act(async () => table.unmount());
  jest.useRealTimers();
});

test.each<[string, GeceView, string[]]>([
  ['that a role was dealt', see(5, { phase: 'role', round: 0 }), ['Rolüne bak, kimseye söyleme']],
  [
    'what has become of the player',
    see(5, { phase: 'reveal', reveal: { round: 1, cause: 'vote', seat: 5, tally: [] } }, [5]),
    ['Köy seni çıkardı. Köylü’ydün'],
  ],
  [
    'who the vampires were, at the end',
    see(0, { phase: 'over', winner: 'village', matchOver: true }),
    ['Köy kazandı. Herkesin rolü açıldı', 'Vampir: Sen, Ayşe'],
  ],
])('a screen reader says %s', async (_what, view, expected) => {
  jest.useFakeTimers();
  jest.mocked(AccessibilityInfo.announceForAccessibility).mockClear();
  let table!: ReactTestRenderer;
  await act(async () => {
    table = create(<GeceCenter view={view} scale={1} />);
  });
  await act(async () => jest.advanceTimersByTime(400));
  // The whole list is compared, so an additional or repeated announcement fails too.
  expect(jest.mocked(AccessibilityInfo.announceForAccessibility).mock.calls.flat()).toEqual(expected);
  await act(async () => table.unmount());
  jest.useRealTimers();
});

let moves!: ReturnType<typeof useGeceMoves>;
function Table({ view }: { view: GeceView }) {
  moves = useGeceMoves(view);
  return null;
}

test('a vote is shown immediately, and disappears if the service does not accept it', async () => {
  let table!: ReactTestRenderer;
  await act(async () => {
    table = create(<Table view={see(5, { phase: 'vote', votes: picks(1) })} />);
  });
  // Both presses happen before the next render, so the second one doesn't see the first as
  // pending. It is sent in any case because it names another seat.
  await act(async () => {
    moves.press(0);
    moves.press(1);
  });
  // This is the second half of a double tap.
  await act(async () => moves.press(1));
  // The repeated press on seat 1 came after a render, when that seat was already pending, so it
  // added no third action.
  expect(sent.map(({ action }) => action)).toEqual([
    { type: 'vote', seat: 0 },
    { type: 'vote', seat: 1 },
  ]);
  expect(moves.pick).toBe(1);
  // Neither another player's vote nor the failure of the first vote changes which seat is shown as chosen.
  await act(async () => table.update(<Table view={see(5, { phase: 'vote', seq: 1, votes: picks(1, 0) })} />));
  await act(async () => sent[0].answer({ ok: false, reason: 'Sunucu cevap vermedi' }));
  // The first answer finds a newer choice in the state and leaves it alone, because `press`
  // compares the choice objects by identity.
  expect(moves.pick).toBe(1);
  await act(async () => sent[1].answer({ ok: false, reason: 'Sunucu cevap vermedi' }));
  // With the tap withdrawn, the view decides again, and it contains no vote of seat 5.
  expect(moves.pick).toBeNull();

  await act(async () => moves.press(2));
  await act(async () => sent[2].answer({ ok: true }));
  // The accepted tap stays visible because the view still has the `seq` at which it was made,
  // although that view doesn't contain the vote yet.
  expect(moves.pick).toBe(2);
  await act(async () => table.update(<Table view={see(5, { phase: 'vote', seq: 2, votes: picks(1, 0) })} />));
  // A view with a newer `seq` replaces an answered tap. This one has no vote from seat 5, so
  // nothing is shown as chosen.
  expect(moves.pick).toBeNull();
});
