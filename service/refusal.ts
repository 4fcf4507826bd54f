/**
 * Thrown to refuse a request. The response contains `error`, which is a code or a sentence for the player, and
 * sometimes a short reason in `code`.
 */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    error: string,
    readonly code?: string,
  ) {
    super(error);
  }
}

export function refuse(status: number, error: string, code?: string): never {
  throw new Refusal(status, error, code);
}

/**
 * Performs an action of a resident. Ignores refusals, because the seat may be taken or the chips spent by the time a
 * resident has decided. Logs other errors instead of throwing them, because one resident mustn't stop the service.
 */
export function tryResidentAction<Value>(act: () => Value): Value | undefined {
  try {
    return act();
  } catch (error) {
    if (!(error instanceof Refusal)) console.error('A resident failed to act:', error);
  }
}
