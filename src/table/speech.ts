import { api, type TableChatMessage } from '../core/service/api';
import { mayPassLater } from '../core/service/refusal';
import { sameSignIn } from '../core/store/storeGuards';

/** The player's words on their way to one table, one line after the other: they are heard in their order. */
export class Speech {
  private readonly waiting: string[] = [];
  private isSending = false;
  /** The first of them got no answer: only the table's talk tells whether it has arrived. */
  private isLost = false;
  /** The newest lines that the service has told, by id. */
  private told: ReadonlySet<string> = new Set();
  private readonly isHere = sameSignIn();

  constructor(private readonly tableId: string) {}

  say(words: string): void {
    this.waiting.push(words);
    void this.send();
  }

  private async send(): Promise<void> {
    if (this.isSending) return;
    this.isSending = true;
    while (this.waiting.length > 0 && !this.isLost && this.isHere()) {
      try {
        await api.sendTableChat(this.tableId, this.waiting[0]);
        this.waiting.shift();
      } catch (error) {
        if (mayPassLater(error)) this.isLost = true;
        else this.waiting.shift();
      }
    }
    this.isSending = false;
  }

  /** Call it before the talk is asked for. The result takes the answer, and says again what has not arrived. */
  expectTalk(): (messages: readonly TableChatMessage[]) => void {
    const wasLost = this.isLost;
    return (messages) => {
      const before = this.told;
      this.told = new Set(messages.map(({ id }) => String(id)));
      if (!wasLost) return;
      const [words] = this.waiting;
      if (messages.some(({ id, text, mine }) => mine && text === words && !before.has(String(id))))
        this.waiting.shift();
      this.isLost = false;
      void this.send();
    };
  }
}
