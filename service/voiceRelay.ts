import type { FastifyInstance } from 'fastify';
import { CALLS } from './config';
import { hashOf, newSecret } from './secrets';
import { talk } from './sockets';

interface Voice {
  uid: number;
  state: unknown;
  phone: { send(message: object): void; close(): void };
}

const LARGEST_STATE = 2000;

/**
 * Tells the browsers in one channel of each other: who came, who left, who speaks or shows a picture. The sound itself
 * doesn't travel.
 */
export class VoiceRelay {
  private readonly channels = new Map<string, Map<number, Voice>>();
  /** Hash of a ticket to the place that it is good for. */
  private readonly tickets = new Map<string, { channel: string; uid: number }>();

  admit(channel: string, uid: number) {
    const token = newSecret();
    this.tickets.set(hashOf(token), { channel, uid });
    return { appId: CALLS.appId, token, channel, uid };
  }

  /** Nobody gets in any more, and those inside are sent out. */
  close(channel: string, uid?: number) {
    const meant = (one: { uid: number }) => uid === undefined || one.uid === uid;
    for (const [hash, ticket] of this.tickets) {
      if (ticket.channel === channel && meant(ticket)) this.tickets.delete(hash);
    }
    for (const voice of this.channels.get(channel)?.values() ?? []) if (meant(voice)) voice.phone.close();
  }

  enter(token: string, phone: Voice['phone']) {
    const ticket = this.tickets.get(hashOf(token));
    if (!ticket) return null;
    const voices = this.channels.get(ticket.channel) ?? new Map<number, Voice>();
    this.channels.set(ticket.channel, voices);
    voices.get(ticket.uid)?.phone.close();
    const mine: Voice = { uid: ticket.uid, state: null, phone };
    const others = () => [...voices.values()].filter((voice) => voice !== mine);
    voices.set(mine.uid, mine);
    phone.send({ type: 'entered', uid: mine.uid });
    for (const { uid, state } of others()) phone.send({ type: 'joined', uid, state });
    for (const other of others()) other.phone.send({ type: 'joined', uid: mine.uid, state: null });
    return {
      tell(state: unknown) {
        if (JSON.stringify(state ?? null).length > LARGEST_STATE) return;
        mine.state = state;
        for (const other of others()) other.phone.send({ type: 'state', uid: mine.uid, state });
      },
      leave: () => {
        if (voices.get(mine.uid) !== mine) return;
        voices.delete(mine.uid);
        for (const other of others()) other.phone.send({ type: 'left', uid: mine.uid });
        if (voices.size === 0) this.channels.delete(ticket.channel);
      },
    };
  }
}

/** A browser says `{type: 'enter', token}` and then `{type: 'state', state}` whenever its own state changes. */
export function voiceSocket(app: FastifyInstance, relay: VoiceRelay) {
  app.get('/ws/voice', { websocket: true }, (socket, request) => {
    let place: ReturnType<VoiceRelay['enter']> = null;
    const phone = talk(
      socket,
      request,
      (message) => {
        if (message.type === 'enter' && !place) {
          place = relay.enter(String(message.token), phone);
          if (!place) phone.send({ type: 'refused' });
        }
        if (message.type === 'state') place?.tell(message.state);
      },
      () => place?.leave(),
    );
  });
}
