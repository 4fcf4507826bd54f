import { isRetryable, refusalOf } from '../../service/refusal';

/** A message to be sent to the service. */
export interface QueuedMessage {
  /** The id that this phone gave the message. */
  id: string;
  /** Texts may wait for a better connection. The outbox gives up on gifts and photos sooner. */
  isText: boolean;
  /**
   * Whether the outbox may send the message again without knowing whether it has arrived. That is safe if the service
   * counts a repeated message only once. When a loaded chat lacks a gift, this becomes false, and the outbox sends the
   * gift at most once more.
   */
  mayRepeat: boolean;
  /** Whether `repeat` has sent the message again. */
  isRepeated?: boolean;
  /** Chips that the phone has already deducted for this message. */
  paid: number;
  /**
   * Counts a failed attempt to send a text that hasn't arrived. Returns the number of failed attempts, including those
   * before a restart of the app.
   */
  countFailure: () => number;
  /**
   * Whether the chat still shows the message. If not, usually because the player has deleted the chat, it isn't sent.
   */
  isShown: () => boolean;
  send: (threadId: string) => Promise<void>;
  /**
   * Called when the outbox gives up on the message, for example because the service has refused it. `isUnclear` is true
   * if the message may have arrived all the same, with only its response lost.
   */
  giveUp: (error: unknown, isUnclear: boolean) => void;
  /** Called when the message leaves the outbox, whether it was sent or not. */
  onGone: () => void;
}

interface Stop {
  error: unknown;
  /** The message that may have been sent before the outbox stopped. Only the service knows whether it arrived. */
  lost?: QueuedMessage;
  isAsked?: boolean;
}

const isUrgent = ({ isText }: QueuedMessage) => !isText;

/**
 * Pauses before each attempt to load the chat while a gift or photo is waiting. If the outbox still can't continue
 * after the last attempt, it gives up on gifts and photos that it hasn't sent.
 */
const CHECK_PAUSES_MS = [300, 2000, 3000];

/**
 * Number of failed attempts after which the outbox gives up on a text. Some services can never store certain texts, and
 * such a text would hold up all later messages. While the chat is open, this many attempts take a minute or two. A
 * short outage or a rate limit therefore costs no messages.
 */
const MAX_FAILURES = 60;

/**
 * The player's unsent messages to one peer. They are sent one at a time, which keeps their order. If one gets no
 * response, the outbox stops. It usually continues when the chat has been loaded again, which shows whether the message
 * arrived.
 */
export class Outbox {
  private readonly queue: QueuedMessage[] = [];
  private isRunning = false;
  private stop: Stop | null = null;

  constructor(
    /** False once the player has signed out. Their messages must not be sent in the next player's name. */
    readonly isStillSignedIn: () => boolean,
    private readonly findThread: () => Promise<string>,
    /** Tries to load the chat and then calls `resume`. If the chat has unread messages, only calls `repeat`. */
    private readonly readChat: () => Promise<unknown>,
  ) {}

  add(message: QueuedMessage): void {
    this.queue.push(message);
    if (this.stop) void this.checkChat(this.stop);
    else void this.run();
  }

  /**
   * Adds messages that were still in the outbox when the player signed out or the app closed. The first one may already
   * have been on its way, so it is treated like a message that got no response.
   */
  addEarlier(messages: QueuedMessage[]): void {
    this.queue.unshift(...messages);
    this.stop = { error: new Error('interrupted'), lost: messages[0] };
  }

  /**
   * Chips that the phone has already deducted for the gifts behind the first message. The service hasn't received these
   * gifts, so it hasn't deducted their price from the balances that it sends.
   */
  get unsentCost(): number {
    return this.queue.slice(1).reduce((sum, { paid }) => sum + paid, 0);
  }

  /**
   * The current stop of the outbox, or null if it hasn't stopped. Read this before requesting the chat, and pass it to
   * `resume` once the chat is loaded. If the outbox has stopped again in the meantime, `resume` ignores the response,
   * which is too old to show whether the last message arrived.
   */
  get currentStop(): object | null {
    // The next player of this phone may have loaded a chat with the same person. That chat doesn't show whether these
    // messages arrived.
    return this.isStillSignedIn() ? this.stop : null;
  }

  /**
   * Continues after the service has sent the chat, or has refused to send it. `arrived` identifies this phone's
   * messages that are in the chat, by the ids that the phone gave them.
   */
  resume(stop: object, arrived: ReadonlySet<string>): void {
    if (stop !== this.stop) return;
    const { lost, error } = this.stop;
    this.stop = null;
    if (lost && arrived.has(lost.id)) this.drop(lost);
    else if (lost && isUrgent(lost)) {
      if (lost.mayRepeat && !refusalOf(error)) lost.mayRepeat = false;
      else this.fail(lost, error, true);
    } else if (lost && lost.countFailure() >= MAX_FAILURES) this.fail(lost, error, true);
    void this.run();
  }

  /**
   * Continues without loading the chat, because loading it would mark its unread messages as read. Does nothing if the
   * service might count the unanswered message twice.
   */
  repeat(): void {
    const lost = this.stop?.lost;
    if (lost?.mayRepeat === false) return;
    if (lost) lost.isRepeated = true;
    this.stop = null;
    void this.run();
  }

  private async run(): Promise<void> {
    if (this.isRunning) return;
    this.isRunning = true;
    while (this.queue.length > 0 && !this.stop && this.isStillSignedIn()) await this.sendNext(this.queue[0]);
    this.isRunning = false;
  }

  private async sendNext(message: QueuedMessage): Promise<void> {
    let isSent = false;
    try {
      const threadId = await this.findThread();
      if (!this.isStillSignedIn()) return;
      if (!message.isShown()) {
        this.fail(message, new Error('chat_deleted'), false);
        return;
      }
      isSent = true;
      await message.send(threadId);
      this.drop(message);
    } catch (error) {
      if (!this.isStillSignedIn()) return;
      if (!isRetryable(error) || (!isSent && !message.isText)) {
        this.fail(message, error, false);
        return;
      }
      this.stop = { error, ...(isSent && { lost: message }) };
      void this.checkChat(this.stop);
    }
  }

  /**
   * If a gift or photo is waiting, tries to load the chat, up to three times. If the outbox still can't continue, it
   * gives up on all gifts and photos that haven't been sent. A gift or photo that was sent but got no response keeps
   * waiting, because it may have arrived. After a refund, the player might send it again and pay twice. Texts keep
   * waiting, too.
   */
  private async checkChat(stop: Stop): Promise<void> {
    if (stop.isAsked || !this.queue.some(isUrgent)) return;
    stop.isAsked = true;
    // The outbox may send a text or a repeated message again after each check. With the short first pause, it could do
    // so several times a second, and a text could use up its attempts within 20 seconds.
    const isSentOften = stop.lost?.isText || stop.lost?.isRepeated;
    for (const pause of isSentOften ? CHECK_PAUSES_MS.slice(1) : CHECK_PAUSES_MS) {
      await new Promise((resolve) => setTimeout(resolve, pause));
      if (stop !== this.stop || !this.isStillSignedIn()) return;
      await this.readChat();
    }
    if (stop !== this.stop || !this.isStillSignedIn()) return;
    stop.isAsked = false;
    for (const message of this.queue.filter(isUrgent)) if (message !== stop.lost) this.fail(message, stop.error, false);
  }

  private fail(message: QueuedMessage, error: unknown, isUnclear: boolean): void {
    this.drop(message);
    message.giveUp(error, isUnclear);
  }

  private drop(message: QueuedMessage): void {
    const index = this.queue.indexOf(message);
    if (index >= 0) this.queue.splice(index, 1);
    message.onGone();
  }
}
