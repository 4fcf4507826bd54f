/*
 * Keeps the state of the form that opens a new table or edits the player's lobby table, and sends
 * the result to the service. The states hold what the player chose, and each render derives from
 * them what is possible now, such as a stake that fits the balance. `submit` checks the password
 * and the game, then passes on to `create` or `save`, which send the derived values and navigate
 * only if the form is still focused. If the edited table disappears from the store, the same form
 * goes on as one for a new table.
 */
import { useEffect, useMemo, useRef, useState } from 'react';
import { AppAlert } from '../../core/alert';
import {
  GAMES,
  type GameKey,
  isNewGame,
  normalizeGameKey,
  normalizeOptions,
  OKEY_TEK_ROUNDS,
  type OkeyFormat,
  okeyFormatOf,
  okeyStartOf,
  type TableOptions,
} from '../../core/catalog';
import { useAppContent } from '../../core/content';
import type { StakesContentByGame } from '../../core/contentDefaults';
import { useAppStore } from '../../core/store';
import { isBot, type Table } from '../../core/store/records';
import type { NewTableRequest } from '../../core/store/storeTypes';
import { explainSeatRefusal } from '../../core/store/tables/tooFewChips';
import { groupDigits, toLatinDigits } from '../../core/turkish';
import { newGameLine } from '../gameLooks';
import { initialStake, nearestStakeIndex, pickableGames, topPayableStakeIndex } from './newTable';
import { okeyFormatLabel } from './okeyModes';
import { explainTableFail, runSeatAttempt } from './seatAttempt';
import { saveTableSettings, showTableSettingsError, withTableOption } from './tableSettings';

/**
 * The alert in `submit` spells this number out in its text, so change both together.
 */
const MIN_PASSWORD_LENGTH = 4;

const isClassic = (game: GameKey) => !isNewGame(game);

export interface TableFormNavigation {
  /**
   * Check this before navigating. A form that the player has left must not replace or close the screen that is focused
   * by now.
   */
  isFocused(): boolean;
  goBack(): void;
  replace(route: 'Lobby'): void;
}

/**
 * Returns the player's choices for a new table, or for the table that they edit. Remembers stake and options for each
 * game while the screen is open.
 */
export function useTableForm(navigation: TableFormNavigation, requestedGame: GameKey | undefined, editing: boolean) {
  const stakes = useAppContent((content) => content.stakes);
  const settings = useAppStore((state) => state.appSettings);
  const chips = useAppStore((state) => state.user.chips);
  const myId = useAppStore((state) => state.user.id);
  const edited = useAppStore((state) => (editing ? state.lobbyTable : null));

  const games = useMemo(() => pickableGames(settings), [settings]);
  // `edited` only provides the first value of this state and of the choices below. Later changes
  // to the lobby table don't overwrite what the player has chosen or typed.
  const [game, setGame] = useState(() => firstGame(edited, requestedGame, games));
  const [chosenStakes, setChosenStakes] = useState<Partial<Record<GameKey, number>>>(() =>
    edited ? { [game]: edited.stake } : {},
  );
  const [chosenOptions, setChosenOptions] = useState<Partial<Record<GameKey, TableOptions>>>(() =>
    edited && isNewGame(game) ? { [game]: normalizeOptions(game, edited.options) } : {},
  );
  const classic = useClassicChoices(edited, stakes);
  // Undefined until the player makes a choice. This keeps "not chosen" apart from false, which
  // must win over the table's own setting.
  const [chosenPrivate, setPrivate] = useState<boolean>();
  // The lobby may learn that the table is private after the form has opened, so update this on every render. If the
  // table closes, keep the value: the form then opens a new table, which must not become public.
  const wasPrivate = useRef(false);
  if (edited) wasPrivate.current = Boolean(edited.isPrivate);
  const isPrivate = chosenPrivate ?? wasPrivate.current;
  const [name, setName] = useState(edited?.name ?? '');
  const [password, setPassword] = useState('');

  const firstUnlocked = games.find((entry) => !entry.locked)?.key ?? 'okey101';
  const isOffered = games.some((entry) => entry.key === game && !entry.locked);
  // The settings can lock the chosen game while the form is open, so move on to an unlocked one.
  // An edited table keeps its game, even a locked one. If all games are locked, this settles on
  // 101, and `submit` refuses it.
  useEffect(() => {
    if (!edited && !isOffered) setGame(firstUnlocked);
  }, [edited, isOffered, firstUnlocked]);

  const steps = stakes[game].stakes;
  // The table may keep its fee, even if the owner can no longer afford it.
  const maxStake = Math.max(chips, edited?.stake ?? 0);
  // Fit the stake on each render instead of storing the result, because the balance and the steps
  // can change meanwhile. With 500 chips and an edited table at 1000, `maxStake` is 1000, so the
  // table's fee stays possible.
  const index = nearestStakeIndex(chosenStakes[game] ?? initialStake(game, chips, stakes), steps, maxStake);
  const stake = steps[index];
  const options = chosenOptions[game] ?? normalizeOptions(game, {});
  // The meaning of this number depends on the game: hands for 101, but for Okey either
  // `OKEY_TEK_ROUNDS` or the start score. New games send 1.
  const rounds = isNewGame(game) ? 1 : game === 'okey' ? classic.okeyRounds : classic.hands;
  // Only 101 has a mode to choose. Without this, an `ESLI` chosen for 101 would go along when the
  // player switches to another game.
  const mode = game === 'okey101' ? classic.mode : 'TEK';
  const keepsPassword = Boolean(edited?.hasPassword);

  // Keeps the step inside the list: with five steps, -1 becomes 0 and 5 becomes 4. It doesn't
  // check the balance. A step that is too expensive is stored as it is, and `index` lowers it for
  // display.
  const chooseStep = (step: number) => {
    const validStep = Math.min(steps.length - 1, Math.max(0, step));
    setChosenStakes((chosen) => ({ ...chosen, [game]: steps[validStep] }));
  };

  function chooseGame(next: GameKey) {
    if (next === game) return;
    // Classic games pass the shown stake on to each other, but a stake already stored for the next
    // game stays. When a new game is involved, nothing is passed on, and a game without a stored
    // stake starts at `initialStake`.
    if (isClassic(game) && isClassic(next) && chosenStakes[next] === undefined) {
      setChosenStakes((chosen) => ({ ...chosen, [next]: stake }));
    }
    setGame(next);
  }

  function chooseOption(key: string, value: number) {
    // Start from the shown `options`, because `chosenOptions` has no entry for a new table's game
    // before the first change.
    setChosenOptions((chosen) => ({ ...chosen, [game]: withTableOption(game, options, key, value) }));
  }

  async function submit() {
    // If the player can't afford the chosen fee, the form shows a lower one. Choose that one now. Otherwise the shown
    // fee would rise if the balance grew during the request, for example through the daily reward.
    chooseStep(index);
    // Trim before measuring the length, so that four spaces count as an empty field and not as a
    // password.
    const typedPassword = toLatinDigits(password).trim();
    // `123` is refused for any private table. An empty field passes only if the edited table
    // already has a password, which then stays. Public tables skip this check.
    if (isPrivate && typedPassword.length < MIN_PASSWORD_LENGTH && !(keepsPassword && typedPassword === '')) {
      AppAlert.alert('Şifre', 'Özel oda için en az 4 karakter şifre gir.');
    } else if (!edited && !isOffered) {
      AppAlert.alert('Çok yakında', `${GAMES[game].name} çok yakında açılıyor.`);
    } else {
      await (edited ? save(edited, typedPassword) : create(typedPassword));
    }
  }

  // 101 is sent without a `gameType`, and only new games send options. A password typed before the
  // player made the table public again is left out.
  async function create(typedPassword: string) {
    const request: NewTableRequest = {
      stake,
      mode,
      rounds,
      name: name.trim() || undefined,
      isPrivate,
      password: isPrivate ? typedPassword : undefined,
      ...(game !== 'okey101' && { gameType: game }),
      ...(isNewGame(game) && { options: normalizeOptions(game, options) }),
    };
    // The request is complete before the attempt starts, so changes made to the form while it runs
    // don't affect it.
    await runSeatAttempt(() => openTable(request));
  }

  // If the player has left the form by the time the table is created, only the navigation is
  // skipped. After a failure, `explainTableFail` goes first, and the general explanation follows
  // only if it returns false.
  async function openTable(request: NewTableRequest) {
    const result = await useAppStore.getState().createTable(request);
    if (result.ok) {
      if (navigation.isFocused()) navigation.replace('Lobby');
    } else if (!explainTableFail(result)) {
      const text = 'Masa sunucuya yazılamadı. Bağlantını kontrol edip tekrar dene.';
      await explainSeatRefusal(useAppStore, 'Masa açılmadı', result.reason, request.stake, text);
    }
  }

  // An empty name keeps the table's current one. The password is undefined both for a public table
  // and for an empty field, so `isPrivate` has to tell these two cases apart.
  async function save(table: Table, typedPassword: string) {
    const result = await saveTableSettings({
      gameType: game,
      options: isNewGame(game) ? normalizeOptions(game, options) : undefined,
      stake,
      rounds,
      mode,
      name: name.trim() || table.name,
      isPrivate,
      password: isPrivate && typedPassword ? typedPassword : undefined,
    });
    if (result.ok) {
      if (navigation.isFocused()) navigation.goBack();
    } else await showTableSettingsError(result, stake, steps[0]);
  }

  // A 101 table with stake 500, 5 hands and mode `ESLI` gives `101 Okey · 500 · 5 el · Eşli`. For
  // new games, this relies on `newGameLine` separating its parts with ` · `, and takes the first
  // two.
  const parts = isNewGame(game)
    ? [GAMES[game].name, groupDigits(stake), ...newGameLine(game, options, false).split(' · ').slice(0, 2)]
    : game === 'okey'
      ? ['Okey', groupDigits(stake), okeyFormatLabel(rounds)]
      : ['101 Okey', groupDigits(stake), `${rounds} el`, mode === 'ESLI' ? 'Eşli' : 'Tekli'];

  // `othersSeated` leaves out bots and the player, but `seated` counts everyone. The player with
  // two bots gives false and 3.
  return {
    edited,
    games,
    game,
    chooseGame,
    steps,
    index,
    stake,
    chooseStep,
    /** Whether there is a higher stake that the player can choose. */
    canRaise: index < topPayableStakeIndex(steps, maxStake),
    options,
    chooseOption,
    classic,
    stakes,
    othersSeated: Boolean(edited?.players.some((player) => player.id !== myId && !isBot(player))),
    seated: edited?.players.length ?? 0,
    keepsPassword,
    isPrivate,
    setPrivate,
    name,
    setName,
    password,
    setPassword,
    summary: [...parts, ...(isPrivate ? ['Özel oda'] : [])].join(' · '),
    submit,
  };
}

export type TableFormState = ReturnType<typeof useTableForm>;

/**
 * The edited table's game comes first, even if it is locked. Then follow the requested game, if it
 * is unlocked, the first unlocked game, and 101 if there is none.
 */
function firstGame(
  edited: Table | null,
  requestedGame: GameKey | undefined,
  games: ReturnType<typeof pickableGames>,
): GameKey {
  if (edited) return normalizeGameKey(edited.gameType);
  const open = games.filter((entry) => !entry.locked).map((entry) => entry.key);
  return requestedGame && open.includes(requestedGame) ? requestedGame : (open[0] ?? 'okey101');
}

/**
 * Returns the hands, mode, format and start score of 101 and Okey. Replaces choices that the service no longer offers.
 */
function useClassicChoices(edited: Table | null, { okey101, okey }: StakesContentByGame) {
  const okeyTable = edited && normalizeGameKey(edited.gameType) === 'okey' ? edited : null;
  // Tables keep hands and Okey formats in the same `rounds` field. An Okey table must therefore
  // not set the hands, and starts with the default here.
  const [hands, setHands] = useState(edited && !okeyTable ? (edited.rounds ?? 1) : okey101.defaultRounds);
  const [mode, setMode] = useState(edited?.mode === 'ESLI' ? 'ESLI' : 'TEK');
  const [format, setFormat] = useState<OkeyFormat>(okeyTable ? okeyFormatOf(okeyTable.rounds ?? 20) : 'tek');
  // Only the `puan` format has a start score in `rounds`. For other tables, begin with the default
  // score, in case the player switches to that format.
  const [score, setScore] = useState(
    okeyTable && okeyFormatOf(okeyTable.rounds ?? 20) === 'puan'
      ? okeyStartOf(okeyTable.rounds ?? 20)
      : okey.defaultScore,
  );

  // Replaces a value only in the result, not in the state. If 7 hands are no longer offered, the
  // form shows the default, and 7 returns once it is offered again.
  const ifOffered = <Value>(value: Value, offered: readonly Value[], otherwise: Value) =>
    offered.includes(value) ? value : otherwise;
  // Mode and format fall back to the first entry of their lists, so these lists must not be empty.
  const validChoices = {
    hands: ifOffered(hands, okey101.rounds, okey101.defaultRounds),
    mode: ifOffered<string>(mode, okey101.modes, okey101.modes[0]) as Table['mode'],
    format: ifOffered(format, okey.formats, okey.formats[0]),
    score: ifOffered(score, okey.startScores, okey.defaultScore),
  };
  // The setters change the raw choices, while the values returned next to them are the checked
  // ones. `okeyRounds` turns format and score back into the single number that a table stores.
  return {
    ...validChoices,
    setHands,
    setMode,
    setFormat,
    setScore,
    okeyRounds: validChoices.format === 'tek' ? OKEY_TEK_ROUNDS : validChoices.score,
  };
}
