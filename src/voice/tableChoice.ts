import { create } from 'zustand';
import { isRecord } from '../core/lookup';
import { useAppStore } from '../core/store';
import { plainStore } from '../platform/plainStore';

/**
 * How the player has set the voice of a table. It outlives each stay, and the app: a table can be made small and opened
 * again, and phones end sleeping apps.
 */
interface TableChoice {
  tableId: string | null;
  micOn: boolean;
  listenOn: boolean;
  /** The microphone is open only while its button is held. */
  ptt: boolean;
}

const CHOICE_KEY = 'tableVoice:chosen:v1';
const UNTOUCHED: TableChoice = { tableId: null, micOn: true, listenOn: true, ptt: false };
/** Screens read it; only the functions below write it. */
export const useTableChoice = create<TableChoice>()(() => UNTOUCHED);

export function choiceAt(tableId: string | null): TableChoice {
  const choice = useTableChoice.getState();
  return choice.tableId === tableId ? choice : UNTOUCHED;
}

export function choose(tableId: string | null, change: Partial<TableChoice>): void {
  const choice = { ...choiceAt(tableId), tableId, ...change };
  useTableChoice.setState(choice);
  void plainStore.set(CHOICE_KEY, JSON.stringify(choice));
}

/** Takes up what was chosen at this table before the app began anew, or in the player's other window. */
export async function recallChoice(tableId: string, isTooLate: () => boolean): Promise<void> {
  const kept: unknown = await plainStore
    .get(CHOICE_KEY)
    .then((text) => JSON.parse(text ?? 'null'))
    .catch(() => null);
  if (!isTooLate() && isRecord(kept) && kept.tableId === tableId) useTableChoice.setState({ ...UNTOUCHED, ...kept });
}

export function forgetChoice(): void {
  useTableChoice.setState(UNTOUCHED);
  void plainStore.remove(CHOICE_KEY);
}

/** Whether the microphone stands open by itself. Only in a match there is a button to hold instead. */
export function isMicWanted(tableId: string | null): boolean {
  const { micOn, ptt } = choiceAt(tableId);
  return micOn && (!ptt || useAppStore.getState().lobbyTable?.id === tableId);
}
