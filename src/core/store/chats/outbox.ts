import { mayPassLater, refusalOf } from '../../service/refusal';

/** One message on its way to the service. */
export interface Parcel {
  /** The id under which the player sees it. */
  id: string;
  /** A text may wait for a better line. What costs at once doesn't: the player is told, and paid back. */
  isText: boolean;
  /**
   * The service counts it once, so it can go out again when its answer was lost, also when the first one was only held up
   * on the line. A gift does so once.
   */
  mayRepeat: boolean;
  /** Chips that the phone has taken for it already. */
  paid: number;
  /** False once the player has deleted its chat: nobody would see any more what goes out. */
  isShown: () => boolean;
  send: (threadId: string) => Promise<void>;
  /** The service has refused it, or it couldn't be sent. `isUnclear` when an answer was lost on the way. */
  giveUp: (error: unknown, isUnclear: boolean) => void;
  /** Nothing is left to do for it, whichever way it went. */
  onGone: () => void;
}

interface Stop {
  error: unknown;
  /** Went out and was never answered: only the service knows whether it has it. */
  lost?: Parcel;
  isAsked?: boolean;
}

const isPaidFor = ({ isText }: Parcel) => !isText;

/** When to ask after something paid for that got no answer, before the player is told that it failed. */
const QUESTIONS_MS = [300, 2000, 3000];

/**
 * What the player has written to one peer. One message goes out after the other, so that they arrive in their order. When
 * one gets no answer everything stops until the service's messages have been read again: they tell whether it arrived.
 */
export class Outbox {
  private readonly parcels: Parcel[] = [];
  private isRunning = false;
  private stop: Stop | null = null;

  constructor(
    /** False once the player has signed out: nothing of this is theirs to send any more. */
    readonly isHere: () => boolean,
    private readonly findThread: () => Promise<string>,
    /** Reads the chat; that ends in `resume` when the service answers. */
    private readonly readChat: () => Promise<unknown>,
  ) {}

  add(parcel: Parcel): void {
    this.parcels.push(parcel);
    if (this.stop) void this.askSoon(this.stop);
    else void this.run();
  }

  /** What an earlier run of the app has left here. The first of it may have gone out, and only the chat can tell. */
  takeUp(parcels: Parcel[]): void {
    this.parcels.unshift(...parcels);
    this.stop = { error: new Error('interrupted'), lost: parcels[0] };
  }

  /** Chips of gifts that the service hasn't heard of yet: no balance that it sends counts them. */
  get unheard(): number {
    return this.parcels.slice(1).reduce((sum, { paid }) => sum + paid, 0);
  }

  /** What it waits for. Ask before the chat is read: an older list knows nothing of what was sent since. */
  get waitsFor(): object | null {
    // The next player of this phone may read a chat with the same person.
    return this.isHere() ? this.stop : null;
  }

  /** The chat has been read. `arrived` are the messages, by the ids that this phone gave them, that the service has. */
  resume(stop: object, arrived: ReadonlySet<string>): void {
    if (stop !== this.stop) return;
    const { lost, error } = this.stop;
    this.stop = null;
    if (lost && arrived.has(lost.id)) this.drop(lost);
    else if (lost && isPaidFor(lost)) {
      if (lost.mayRepeat && !refusalOf(error)) lost.mayRepeat = false;
      else this.fail(lost, error, true);
    }
    void this.run();
  }

  /** For a chat that can't be read now. What the service counts once needs no look at it before it goes out again. */
  repeat(): void {
    if (this.stop?.lost?.mayRepeat === false) return;
    this.stop = null;
    void this.run();
  }

  private async run(): Promise<void> {
    if (this.isRunning) return;
    this.isRunning = true;
    while (this.parcels.length > 0 && !this.stop && this.isHere()) await this.sendNext(this.parcels[0]);
    this.isRunning = false;
  }

  private async sendNext(parcel: Parcel): Promise<void> {
    let isOut = false;
    try {
      const threadId = await this.findThread();
      if (!this.isHere()) return;
      if (!parcel.isShown()) {
        this.fail(parcel, new Error('chat_deleted'), false);
        return;
      }
      isOut = true;
      await parcel.send(threadId);
      this.drop(parcel);
    } catch (error) {
      if (!this.isHere()) return;
      if (!mayPassLater(error) || (!isOut && !parcel.isText)) {
        this.fail(parcel, error, false);
        return;
      }
      this.stop = { error, ...(isOut && { lost: parcel }) };
      void this.askSoon(this.stop);
    }
  }

  /**
   * A text waits until its chat is read the next time. Who has paid gets an answer now, except for what may have arrived:
   * called paid back, it would be sent and paid twice.
   */
  private async askSoon(stop: Stop): Promise<void> {
    if (stop.isAsked || !this.parcels.some(isPaidFor)) return;
    stop.isAsked = true;
    for (const wait of QUESTIONS_MS) {
      await new Promise((resolve) => setTimeout(resolve, wait));
      if (stop !== this.stop || !this.isHere()) return;
      await this.readChat();
    }
    if (stop !== this.stop || !this.isHere()) return;
    stop.isAsked = false;
    for (const parcel of this.parcels.filter(isPaidFor)) if (parcel !== stop.lost) this.fail(parcel, stop.error, false);
  }

  private fail(parcel: Parcel, error: unknown, isUnclear: boolean): void {
    this.drop(parcel);
    parcel.giveUp(error, isUnclear);
  }

  private drop(parcel: Parcel): void {
    const place = this.parcels.indexOf(parcel);
    if (place >= 0) this.parcels.splice(place, 1);
    parcel.onGone();
  }
}
