interface TableVoiceButtonProps {
  tableId: string;
  size: number;
}

/** The way into a table's voice chat. Nothing shows where none is offered, and so far that is everywhere. */
export const TableVoiceButton = (_props: TableVoiceButtonProps) => null;
