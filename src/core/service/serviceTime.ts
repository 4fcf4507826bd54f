/** How far the service's clock is ahead of the phone's, which may be wrong by hours. */
let ahead = 0;

/** Takes the time that an answer says it was sent at. A browser doesn't tell that of another address. */
export function noteServiceTime(sentAt: string | null | undefined): void {
  const time = Date.parse(sentAt ?? '');
  if (!Number.isNaN(time)) ahead = time - Date.now();
}

/** The time by which the service dates what it lists. */
export const serviceTime = (): number => Date.now() + ahead;
