import type { FastifyInstance } from 'fastify';
import { CALL_CONFIG } from './config';
import { limitedText } from './input';
import { hashOf, newSecret } from './secrets';
import { handleSocketMessages } from './sockets';

/** Returns whether the others may hear the voice now. */
type Permission = () => boolean;

interface Voice {
  uid: number;
  state: unknown;
  mayShow: Permission;
  phone: { send(message: object): void; close(): void };
}

const MAX_STATE_LENGTH = 2000;
/**
 * Time between messages that remind a phone to report to the service. They keep a call alive even if the phone's own
 * timers fire too rarely, as in a hidden window.
 */
const REPORT_MS = 2000;

/**
 * Informs the browsers in a channel about each other: who joins, leaves, speaks or shows a picture. No sound is
 * transmitted.
 */
export class VoiceChannels {
  private readonly channels = new Map<string, Map<number, Voice>>();
  /** By hash of the ticket: the channel that it admits to, and the voice's `uid` there. */
  private readonly tickets = new Map<string, { channel: string; uid: number; mayShow: Permission }>();

  admit(channel: string, uid: number, mayShow: Permission = () => true) {
    const token = newSecret();
    this.tickets.set(hashOf(token), { channel, uid, mayShow });
    return { appId: CALL_CONFIG.appId, token, channel, uid };
  }

  /** Whether the voice is connected. */
  hears = (channel: string, uid: number): boolean => this.channels.get(channel)?.has(uid) ?? false;

  /** Closes a channel, or only one voice in it: its tickets become invalid and its connections are closed. */
  close(channel: string, uid?: number) {
    const matches = (one: { uid: number }) => uid === undefined || one.uid === uid;
    for (const [hash, ticket] of this.tickets) {
      if (ticket.channel === channel && matches(ticket)) this.tickets.delete(hash);
    }
    for (const voice of this.channels.get(channel)?.values() ?? []) if (matches(voice)) voice.phone.close();
  }

  /**
   * Called when a voice gains or loses the right to speak. Makes its phone report to the service immediately, as if its
   * ticket were about to expire, because the response contains the new right. Also updates the other phones.
   */
  rightChanged(channel: string, uid: number) {
    const voices = this.channels.get(channel);
    const changed = voices?.get(uid);
    if (!voices || !changed) return;
    changed.phone.send({ type: 'renew' });
    for (const other of voices.values()) if (other !== changed) other.phone.send(voiceMessage('state', changed));
  }

  enter(token: string, phone: Voice['phone']) {
    const ticket = this.tickets.get(hashOf(token));
    if (!ticket) return null;
    const voices = this.channels.get(ticket.channel) ?? new Map<number, Voice>();
    this.channels.set(ticket.channel, voices);
    voices.get(ticket.uid)?.phone.close();
    const ownVoice: Voice = { uid: ticket.uid, state: null, mayShow: ticket.mayShow, phone };
    const others = () => [...voices.values()].filter((voice) => voice !== ownVoice);
    voices.set(ownVoice.uid, ownVoice);
    const reportTimer = setInterval(() => phone.send({ type: 'report' }), REPORT_MS);
    phone.send({ type: 'entered', uid: ownVoice.uid });
    for (const other of others()) phone.send(voiceMessage('joined', other));
    for (const other of others()) other.phone.send(voiceMessage('joined', ownVoice));
    return {
      tell(state: unknown) {
        if (JSON.stringify(state ?? null).length > MAX_STATE_LENGTH) return;
        ownVoice.state = state;
        for (const other of others()) other.phone.send(voiceMessage('state', ownVoice));
      },
      leave: (hungUp: boolean) => {
        clearInterval(reportTimer);
        if (voices.get(ownVoice.uid) !== ownVoice) return;
        voices.delete(ownVoice.uid);
        for (const other of others()) other.phone.send({ type: 'left', uid: ownVoice.uid, hungUp });
        if (voices.size === 0) this.channels.delete(ticket.channel);
      },
    };
  }
}

const voiceMessage = (type: 'joined' | 'state', { uid, state, mayShow }: Voice) => ({
  type,
  uid,
  state: mayShow() ? state : null,
});

/**
 * Accepts `{type: 'enter', token}` from a browser, and then `{type: 'state', state}` whenever its own state changes.
 */
export function voiceSocketRoute(app: FastifyInstance, relay: VoiceChannels) {
  app.get('/ws/voice', { websocket: true }, (socket, request) => {
    let connection: ReturnType<VoiceChannels['enter']> = null;
    const phone = handleSocketMessages(
      socket,
      request,
      (message) => {
        if (message.type === 'enter' && !connection) {
          connection = relay.enter(limitedText(message.token), phone);
          if (!connection) phone.send({ type: 'refused' });
        }
        if (message.type === 'state') connection?.tell(message.state);
      },
      (isClosedByPhone) => connection?.leave(isClosedByPhone),
    );
  });
}
