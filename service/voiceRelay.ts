import type { FastifyInstance } from 'fastify';
import { CALLS } from './config';
import { textOf } from './input';
import { hashOf, newSecret } from './secrets';
import { talk } from './sockets';

/** Whether the others may hear the voice now. */
type Right = () => boolean;

interface Voice {
  uid: number;
  state: unknown;
  mayShow: Right;
  phone: { send(message: object): void; close(): void };
}

const LARGEST_STATE = 2000;
/** A phone's engine tells of itself so often, which keeps a call alive where its timers sleep, as in a hidden window. */
const REPORT_MS = 2000;

/**
 * Tells the browsers in one channel of each other: who came, who left, who speaks or shows a picture. The sound itself
 * doesn't travel.
 */
export class VoiceRelay {
  private readonly channels = new Map<string, Map<number, Voice>>();
  /** Hash of a ticket to the place that it is good for. */
  private readonly tickets = new Map<string, { channel: string; uid: number; mayShow: Right }>();

  admit(channel: string, uid: number, mayShow: Right = () => true) {
    const token = newSecret();
    this.tickets.set(hashOf(token), { channel, uid, mayShow });
    return { appId: CALLS.appId, token, channel, uid };
  }

  /** Whether the voice's line stands. */
  hears = (channel: string, uid: number): boolean => this.channels.get(channel)?.has(uid) ?? false;

  /** Nobody gets in any more, and those inside are sent out. */
  close(channel: string, uid?: number) {
    const meant = (one: { uid: number }) => uid === undefined || one.uid === uid;
    for (const [hash, ticket] of this.tickets) {
      if (ticket.channel === channel && meant(ticket)) this.tickets.delete(hash);
    }
    for (const voice of this.channels.get(channel)?.values() ?? []) if (meant(voice)) voice.phone.close();
  }

  /** The phone asks for its new right at once, as for a ticket that runs out. */
  rightChanged(channel: string, uid: number) {
    const voices = this.channels.get(channel);
    const changed = voices?.get(uid);
    if (!voices || !changed) return;
    changed.phone.send({ type: 'renew' });
    for (const other of voices.values()) if (other !== changed) other.phone.send(news('state', changed));
  }

  enter(token: string, phone: Voice['phone']) {
    const ticket = this.tickets.get(hashOf(token));
    if (!ticket) return null;
    const voices = this.channels.get(ticket.channel) ?? new Map<number, Voice>();
    this.channels.set(ticket.channel, voices);
    voices.get(ticket.uid)?.phone.close();
    const mine: Voice = { uid: ticket.uid, state: null, mayShow: ticket.mayShow, phone };
    const others = () => [...voices.values()].filter((voice) => voice !== mine);
    voices.set(mine.uid, mine);
    const reports = setInterval(() => phone.send({ type: 'report' }), REPORT_MS);
    phone.send({ type: 'entered', uid: mine.uid });
    for (const other of others()) phone.send(news('joined', other));
    for (const other of others()) other.phone.send(news('joined', mine));
    return {
      tell(state: unknown) {
        if (JSON.stringify(state ?? null).length > LARGEST_STATE) return;
        mine.state = state;
        for (const other of others()) other.phone.send(news('state', mine));
      },
      leave: (hungUp: boolean) => {
        clearInterval(reports);
        if (voices.get(mine.uid) !== mine) return;
        voices.delete(mine.uid);
        for (const other of others()) other.phone.send({ type: 'left', uid: mine.uid, hungUp });
        if (voices.size === 0) this.channels.delete(ticket.channel);
      },
    };
  }
}

const news = (type: 'joined' | 'state', { uid, state, mayShow }: Voice) => ({
  type,
  uid,
  state: mayShow() ? state : null,
});

/** A browser says `{type: 'enter', token}` and then `{type: 'state', state}` whenever its own state changes. */
export function voiceSocket(app: FastifyInstance, relay: VoiceRelay) {
  app.get('/ws/voice', { websocket: true }, (socket, request) => {
    let place: ReturnType<VoiceRelay['enter']> = null;
    const phone = talk(
      socket,
      request,
      (message) => {
        if (message.type === 'enter' && !place) {
          place = relay.enter(textOf(message.token), phone);
          if (!place) phone.send({ type: 'refused' });
        }
        if (message.type === 'state') place?.tell(message.state);
      },
      (byItself) => place?.leave(byItself),
    );
  });
}
