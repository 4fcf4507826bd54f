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
