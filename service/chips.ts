import { refuse } from './refusal';
import type { Service } from './service';
import type { Account } from './state';

// All payments go through these functions. They're synchronous, so no other request can run between the check of a
// balance and its change.

/** Charges the whole amount or refuses. */
export function charge(service: Service, player: Account, amount: number, status = 409, error = 'insufficient_chips') {
  if (!Number.isSafeInteger(amount) || amount < 0) throw new Error(`Invalid amount of chips: ${amount}`);
  if (player.chips < amount) refuse(status, error, 'chips');
  player.chips -= amount;
  service.changed();
}

export function credit(service: Service, player: Account, amount: number) {
  if (!Number.isSafeInteger(amount) || amount < 0) throw new Error(`Invalid amount of chips: ${amount}`);
  player.chips += amount;
  service.changed();
}
