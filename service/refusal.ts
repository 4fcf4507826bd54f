/** An ordinary "no": the answer's `error` is what the app looks for, `code` a short word beside it. */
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
 * For what the service's own people do. The seat may be taken and the chips spent by the time somebody has made up their mind,
 * and an error of one of them must not end the evening for everybody.
 */
export function attempt<Value>(act: () => Value): Value | undefined {
  try {
    return act();
  } catch (error) {
    if (!(error instanceof Refusal)) console.error('Somebody of the evening could not go on:', error);
  }
}
