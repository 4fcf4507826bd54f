import { api } from '../service/api';
import { noChangeSince } from '../service/http';
import { unhurried } from '../service/unhurried';
import { expectBlocks } from '../store/blocking';
import { expectOwnRecord, stillPlaying } from '../store/lateAnswers';
import type { Store } from '../store/storeTypes';
import { hasTable } from '../store/tableGame';
import { copyServedPrefs } from './bootstrap';

/**
 * Asks for what changes without this phone: on another one the player buys, pays, blocks, takes a new name or turns a
 * switch, and a membership runs out by itself. What fails is asked for the next time.
 */
export async function followOtherPhones(store: Store): Promise<void> {
  // What a match brings is told at its table, when the player has seen the end.
  if (hasTable(store.getState().game)) return;
  const isHere = stillPlaying();
  const takeBlocks = expectBlocks(store);
  const takeRecord = expectOwnRecord(store);
  const isUntouched = noChangeSince();
  const noAnswer = () => null;
  const [blocks, me] = await Promise.all([unhurried(api.blocks).catch(noAnswer), unhurried(api.me).catch(noAnswer)]);
  takeBlocks(blocks?.ids);
  // What this phone does meanwhile has an answer of its own, which may come with a prize to be shown first.
  if (isUntouched() && takeRecord(me?.user)) await copyServedPrefs(store, isHere, me!.user!);
}
