import { randomBytes } from 'node:crypto';
import { type Rng, seededRng } from '../src/games/random';
import { newAccount } from './players';
import type { ServiceSettings } from './settings';
import { freshState, type ServiceState } from './state';
import { StateFile } from './stateFile';

/** The state and tools that all parts of the service share. */
export interface Service {
  settings: ServiceSettings;
  state: ServiceState;
  /** Call this after every change of `state` that has to survive a restart. */
  changed(): void;
  store: StateFile<ServiceState>;
  rng: Rng;
}

/** Uses the platform's cryptographic generator, so players can't work out the deck from their own hand. */
const secureRng: Rng = () => randomBytes(6).readUIntBE(0, 6) / 2 ** 48;

/** Logs a failed save. A full disk mustn't stop the service. */
export const logSaveError = (error: unknown) => console.error('The state could not be written:', error);

export function openServiceState(settings: ServiceSettings): Service {
  const store = new StateFile(settings.dataFile, freshState, ({ threads, reports }) => [
    ...[...threads.values()].map(({ messages }) => messages),
    ...reports,
  ]);
  const { accounts, notices, tables } = store.state;
  // The file may come from an earlier version: add the fields that its accounts lack.
  for (const [id, account] of accounts) accounts.set(id, newAccount(account));
  // An earlier version's notices also stored an avatar, which the player may have deleted since. The oldest ones have
  // no `actorId`.
  for (const notice of [...notices.values()].flat()) {
    delete (notice as { actorAvatar?: string }).actorAvatar;
    notice.actorId ??= accounts.get(notice.refId)?.id;
  }
  // Delete the last match of each table where none is running. Otherwise residents would discuss it again. In a file
  // from an earlier version, it may even be from another game than the table's current one.
  for (const table of tables.values()) if (!table.play) table.match = null;
  return {
    settings,
    store,
    state: store.state,
    changed: () => store.changed(),
    rng: settings.seed > 0 ? seededRng(settings.seed) : secureRng,
  };
}
