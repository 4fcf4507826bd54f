import { randomBytes } from 'node:crypto';
import { type Rng, seededRng } from '../src/games/random';
import { newAccount } from './players';
import type { Settings } from './settings';
import { freshState, type State } from './state';
import { Store } from './store';

/** What every part of the service works on. */
export interface Service {
  settings: Settings;
  state: State;
  /** To be called after every change of `state`. */
  changed(): void;
  store: Store<State>;
  rng: Rng;
}

/** Nobody can work out the deck from the own hand: the numbers come from the platform's cryptographic generator. */
const trueChance: Rng = () => randomBytes(6).readUIntBE(0, 6) / 2 ** 48;

/** A full disk must not stop the evening; the next change tries again. */
export const complain = (error: unknown) => console.error('The state could not be written:', error);

export function openService(settings: Settings): Service {
  const store = new Store(settings.dataFile, freshState, ({ threads, reports }) => [
    ...[...threads.values()].map(({ messages }) => messages),
    ...reports,
  ]);
  const { accounts, notices, tables } = store.state;
  // The file may come from an earlier version, whose accounts lack what has been added since.
  for (const [id, account] of accounts) accounts.set(id, newAccount(account));
  // Its notices kept a face, and with it a picture that its player may have deleted since. The oldest don't say whose.
  for (const notice of [...notices.values()].flat()) {
    delete (notice as { actorAvatar?: string }).actorAvatar;
    notice.actorId ??= accounts.get(notice.refId)?.id;
  }
  // After a stop nobody talks of a match that was over. An earlier version has also kept it when its table changed its game.
  for (const table of tables.values()) if (!table.play) table.match = null;
  return {
    settings,
    store,
    state: store.state,
    changed: () => store.changed(),
    rng: settings.seed > 0 ? seededRng(settings.seed) : trueChance,
  };
}
