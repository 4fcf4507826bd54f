import { refuse } from './refusal';
import type { Service } from './service';
import type { Account } from './state';

// Every chip that moves passes through these. They never wait for anything, so that no other request can come between
// the look at a balance and its change.

/** Takes the whole amount or nothing. */
export function charge(service: Service, player: Account, amount: number, status = 409, error = 'insufficient_chips') {
  if (!Number.isSafeInteger(amount) || amount < 0) throw new Error(`No amount of chips: ${amount}`);
  if (player.chips < amount) refuse(status, error, 'chips');
  player.chips -= amount;
  service.changed();
}

export function credit(service: Service, player: Account, amount: number) {
  if (!Number.isSafeInteger(amount) || amount < 0) throw new Error(`No amount of chips: ${amount}`);
  player.chips += amount;
  service.changed();
}
