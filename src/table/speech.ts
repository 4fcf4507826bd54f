import { arrivedLines, eachOnce, ownLineId } from '../core/ownLines';
import { api, type TableChatMessage } from '../core/service/api';
import { mayPassLater } from '../core/service/refusal';
import { useAppStore } from '../core/store';
import { sameSignIn } from '../core/store/storeGuards';

/** Whoever comes back to a table would have to listen for minutes until the turn is told. */
const READ_OUT = 3;

/** The player's words on their way to one table, one line after the other: they are heard in their order. */
export class Speech {
  /** What the table's talk has not shown yet. */
  private unheard: { id: string; text: string; isOut?: boolean; isAnswered?: boolean }[] = [];
  private isSending = false;
  /** A line got no answer: only the table's talk tells whether it has arrived. */
  private isLost = false;
  /** The newest lines that the service has told, by id. */
  private told: ReadonlySet<string> | null = null;
  private readonly isHere = sameSignIn();

  constructor(private readonly tableId: string) {}

  say(text: string): void {
    this.unheard.push({ id: ownLineId(), text });
    void this.send();
  }

  private async send(): Promise<void> {
    if (this.isSending) return;
    this.isSending = true;
    while (!this.isLost && this.isHere()) {
      const line = this.unheard.find(({ isAnswered }) => !isAnswered);
      if (!line) break;
      line.isOut = true;
      try {
        await api.sendTableChat(this.tableId, line.text);
      } catch (error) {
        this.isLost = mayPassLater(error);
      }
      line.isAnswered = !this.isLost;
    }
    this.isSending = false;
  }

  /**
   * Call it before the talk is asked for. The result takes the answer, says again what has not arrived, and gives what is to be
   * read out: the last that others have said since the answer before, without blocked players.
   */
  expectTalk(): (messages: readonly TableChatMessage[]) => TableChatMessage[] {
    const wasLost = this.isLost;
    // The answer shows them, or no later one does.
    const answered = this.unheard.filter(({ isAnswered }) => isAnswered);
    return (messages) => {
      const before = this.told;
      this.told = new Set(messages.map(({ id }) => id));
      // The first answer also tells what was said here long ago.
      const fresh = before ? eachOnce(messages).filter(({ id }) => !before.has(id)) : [];
      const sent = this.unheard.filter(({ isOut }) => isOut);
      const arrived = arrivedLines(
        sent,
        fresh.filter(({ mine }) => mine),
      );
      this.unheard = this.unheard.filter((line) => !arrived.has(line.id) && !answered.includes(line));
      if (wasLost) {
        this.isLost = false;
        void this.send();
      }
      const { blockedUserIds } = useAppStore.getState();
      return fresh.filter(({ mine, userId }) => !mine && !blockedUserIds.includes(String(userId))).slice(-READ_OUT);
    };
  }
}
