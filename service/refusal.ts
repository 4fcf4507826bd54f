/**
 * An expected "no", as opposed to a fault. The app checks the response's `error`; `code` is a short reason next to it.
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
 * resident has decided. Only logs other errors, because one resident mustn't stop the service.
 */
export function attempt<Value>(act: () => Value): Value | undefined {
  try {
    return act();
  } catch (error) {
    if (!(error instanceof Refusal)) console.error('A resident failed to act:', error);
  }
}
