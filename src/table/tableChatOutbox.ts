import { localMessageId, serviceCopyIds, uniqueMessages } from '../core/localMessages';
import { api, type TableChatMessage } from '../core/service/api';
import { isRetryable } from '../core/service/refusal';
import { useAppStore } from '../core/store';
import { signInGuard } from '../core/store/storeGuards';

/**
 * Maximum number of messages read out after one poll. After an absence, more would delay the announcement of the turn
 * for minutes.
 */
const READ_OUT = 3;

/**
 * Number of attempts after which a message is dropped. Some services can never store certain texts, which would hold up
 * all later messages.
 */
const MAX_ATTEMPTS = 30;

/** Sends the player's messages to one table, one at a time and in order. */
export class TableChatOutbox {
  /** Messages that the table's chat hasn't shown yet. */
  private unsent: { id: string; text: string; attempts: number; isAnswered?: boolean }[] = [];
  private isSending = false;
  /** Whether a message got no response, so only the table's chat can show if it arrived. */
  private isLost = false;
  /** Ids of the messages in the service's latest response. */
  private told: ReadonlySet<string> | null = null;
  private readonly isSameSignIn = signInGuard();

  constructor(private readonly tableId: string) {}

  say(text: string): void {
    this.unsent.push({ id: localMessageId(), text, attempts: 0 });
    void this.send();
  }

  private async send(): Promise<void> {
    if (this.isSending) return;
    this.isSending = true;
    while (!this.isLost && this.isSameSignIn()) {
      const line = this.unsent.find(({ isAnswered }) => !isAnswered);
      if (!line) break;
      line.attempts += 1;
      try {
        await api.sendTableChat(this.tableId, line.text);
      } catch (error) {
        this.isLost = isRetryable(error) && line.attempts < MAX_ATTEMPTS;
      }
      line.isAnswered = !this.isLost;
    }
    this.isSending = false;
  }

  /**
   * Call this before requesting the chat. The returned function applies the response and resends messages that were
   * lost. It returns the messages to read out: the last ones that others have sent since the previous response, without
   * blocked players.
   */
  messagesReceiver(): (messages: readonly TableChatMessage[]) => TableChatMessage[] {
    const wasLost = this.isLost;
    // Either this response shows these messages, or no later one will.
    const answered = this.unsent.filter(({ isAnswered }) => isAnswered);
    return (messages) => {
      const before = this.told;
      this.told = new Set(messages.map(({ id }) => id));
      // The first response also lists old messages.
      const fresh = before ? uniqueMessages(messages).filter(({ id }) => !before.has(id)) : [];
      const sent = this.unsent.filter(({ attempts }) => attempts > 0);
      const arrived = serviceCopyIds(
        sent,
        fresh.filter(({ mine }) => mine),
      );
      this.unsent = this.unsent.filter((line) => !arrived.has(line.id) && !answered.includes(line));
      if (wasLost) {
        this.isLost = false;
        void this.send();
      }
      const { blockedUserIds } = useAppStore.getState();
      return fresh.filter(({ mine, userId }) => !mine && !blockedUserIds.includes(String(userId))).slice(-READ_OUT);
    };
  }
}
