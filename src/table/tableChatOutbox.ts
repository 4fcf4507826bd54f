import { localMessageId, serviceIdsOfLocalMessages, uniqueMessages } from '../core/localMessages';
import { api, type TableChatMessage } from '../core/service/api';
import { isRetryable } from '../core/service/refusal';
import { useAppStore } from '../core/store';
import { sameSignInGuard } from '../core/store/internalStoreState';

/**
 * Maximum number of messages read out after one poll. After an absence there may be many, and reading all of them out
 * would delay the announcement of the turn for minutes.
 */
const MAX_READ_OUT = 3;

/**
 * Maximum number of attempts to send a message. The service might fail on a certain text each time, and endless retries
 * would hold up all later messages.
 */
const MAX_ATTEMPTS = 30;

/** Sends the player's messages to one table, one at a time and in order. */
export class TableChatOutbox {
  /** Messages that the app hasn't found in the table's chat yet. */
  private unsent: { id: string; text: string; attempts: number; isAnswered?: boolean }[] = [];
  private isSending = false;
  /** Whether a message may have been lost. The table's chat shows whether it has to be sent again. */
  private isLost = false;
  /** Ids of the messages in the service's latest response. */
  private latestIds: ReadonlySet<string> | null = null;
  private readonly isSameSignIn = sameSignInGuard();

  constructor(private readonly tableId: string) {}

  say(text: string): void {
    this.unsent.push({ id: localMessageId(), text, attempts: 0 });
    void this.send();
  }

  private async send(): Promise<void> {
    if (this.isSending) return;
    this.isSending = true;
    while (!this.isLost && this.isSameSignIn()) {
      const message = this.unsent.find(({ isAnswered }) => !isAnswered);
      if (!message) break;
      message.attempts += 1;
      try {
        await api.sendTableChat(this.tableId, message.text);
      } catch (error) {
        this.isLost = isRetryable(error) && message.attempts < MAX_ATTEMPTS;
      }
      message.isAnswered = !this.isLost;
    }
    this.isSending = false;
  }

  /**
   * Call this before requesting the chat. The returned function applies the response and resends messages that were
   * lost. It returns the messages to read out: the latest ones that other players have sent since the previous
   * response, but none from blocked players.
   */
  messagesReceiver(): (messages: readonly TableChatMessage[]) => TableChatMessage[] {
    const wasLost = this.isLost;
    // These messages won't be sent again, but keep them until the coming response has been applied. It may contain the
    // service's copies of them. Without these messages, a copy could be matched with a later message that has the same
    // text. If that later message was lost, it would then never be sent again.
    const answeredMessages = this.unsent.filter(({ isAnswered }) => isAnswered);
    return (messages) => {
      const previousIds = this.latestIds;
      this.latestIds = new Set(messages.map(({ id }) => id));
      // There is nothing to compare the first response with, so none of its messages count as new.
      const newMessages = previousIds ? uniqueMessages(messages).filter(({ id }) => !previousIds.has(id)) : [];
      const sent = this.unsent.filter(({ attempts }) => attempts > 0);
      const receivedIds = serviceIdsOfLocalMessages(
        sent,
        newMessages.filter(({ mine }) => mine),
      );
      this.unsent = this.unsent.filter((line) => !receivedIds.has(line.id) && !answeredMessages.includes(line));
      if (wasLost) {
        this.isLost = false;
        void this.send();
      }
      const { blockedUserIds } = useAppStore.getState();
      return newMessages
        .filter(({ mine, userId }) => !mine && !blockedUserIds.includes(String(userId)))
        .slice(-MAX_READ_OUT);
    };
  }
}
