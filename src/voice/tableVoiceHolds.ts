/** Keeps a table's voice chat for as long as a screen shows the table; gives what ends that. There is none to keep yet. */
export const holdTableVoice = (_tableId: string) => () => {};
