import { useEffect, useState } from 'react';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { WS_HOST } from '../core/buildConfig';
import type {
  VideoSizeAndFrameRate,
  VoiceChatKind,
  VoiceEngine,
  VoiceEvents,
  VoiceJoinOptions,
  VoiceLevel,
  VoiceTicket,
} from './voiceEngine';

export type {
  VideoSizeAndFrameRate,
  VoiceChatKind,
  VoiceEngine,
  VoiceEvents,
  VoiceJoinOptions,
  VoiceLevel,
  VoiceTicket,
};

/** The state that a window shares with the others in its channel. */
interface Presence {
  talks: boolean;
  camera: boolean;
}

const QUIET: Presence = { talks: false, camera: false };
const VOLUME_MS = 400;
/** The close code of a connection that was lost without a close frame. */
const ABNORMAL_CLOSURE = 1006;
const RETRY_MS = 1000;

/**
 * Simulates who is speaking. No sound travels between windows, so everyone with an open microphone seems to speak, with
 * short pauses.
 */
const isSpeakingNow = (uid: number) => (Math.floor(Date.now() / 1700) + uid) % 3 !== 0;

let isNoticeShown = false;

/**
 * Tells the player once that no sound is transmitted. Otherwise, the player would expect the others to hear them, and
 * wait for a reply.
 */
async function showSilenceNotice() {
  if (isNoticeShown) return;
  isNoticeShown = true;
  const { showPageNote } = await import('./browserDialog');
  showPageNote('Tarayıcı denemesi: ses ve görüntü iletilmez.');
}

/**
 * Replaces the vendor's voice engine in the browser. It knows who is in the channel and what they do, but transmits no
 * sound or video.
 */
export function createVoiceEngine(_appId: string, _use: VoiceChatKind): VoiceEngine {
  const others = new Map<number, Presence>();
  let events: VoiceEvents | null = null;
  let socket: WebSocket | null = null;
  let ownPresence = QUIET;
  let muted = false;
  let volumeTimer: ReturnType<typeof setInterval> | undefined;
  let retryTimer: ReturnType<typeof setTimeout> | undefined;

  const sendPresence = () => {
    if (socket?.readyState !== WebSocket.OPEN) return;
    const talks = ownPresence.talks && !muted;
    if (talks) void showSilenceNotice();
    socket.send(JSON.stringify({ type: 'state', state: { talks, camera: ownPresence.camera } }));
  };

  function updatePresence(uid: number, state: Partial<Presence> | null) {
    const before = others.get(uid) ?? QUIET;
    const now = { ...QUIET, ...state };
    others.set(uid, now);
    if (before.camera !== now.camera) events?.onPicture?.(uid, now.camera);
  }

  function leave() {
    clearTimeout(retryTimer);
    const oldSocket = socket;
    socket = null;
    others.clear();
    oldSocket?.close();
  }

  function join(ticket: VoiceTicket, { talk, camera }: VoiceJoinOptions) {
    leave();
    ownPresence = { talks: talk, camera };
    connect(ticket);
  }

  function connect(ticket: VoiceTicket) {
    const newSocket = new WebSocket(`${WS_HOST}/voice`);
    socket = newSocket;
    newSocket.onopen = () => newSocket.send(JSON.stringify({ type: 'enter', token: ticket.token }));
    newSocket.onmessage = ({ data }) => {
      if (socket !== newSocket) return;
      const { type, uid, state, hungUp } = JSON.parse(String(data));
      if (type === 'entered') {
        // After a lost connection, the service reports everybody who is still in the channel again.
        for (const other of others.keys()) events?.onLeft?.(other, false);
        others.clear();
        sendPresence();
      }
      if (type === 'refused') events?.onTrouble?.();
      if (type === 'renew') events?.onTicketNeeded?.();
      if (type === 'report') events?.onReport?.();
      if (type === 'joined') events?.onJoined?.(uid);
      if (type === 'joined' || type === 'state') updatePresence(uid, state);
      if (type === 'left') {
        others.delete(uid);
        events?.onLeft?.(uid, hungUp);
      }
    };
    newSocket.onclose = ({ code }) => {
      if (socket !== newSocket) return;
      retryTimer = setTimeout(() => connect(ticket), RETRY_MS);
      if (code !== ABNORMAL_CLOSURE) events?.onTrouble?.();
    };
  }

  return {
    setUse: () => {},
    setEvents(next) {
      events = next;
    },
    join,
    renew: () => {},
    setTalking(on) {
      ownPresence = { ...ownPresence, talks: on };
      sendPresence();
    },
    muteMicrophone(on) {
      muted = on;
      sendPresence();
    },
    muteOthers: () => {},
    muteOne: () => {},
    setSpeaker: () => {},
    reportVolumes() {
      clearInterval(volumeTimer);
      volumeTimer = setInterval(() => {
        const level = (uid: number, talks: boolean): VoiceLevel => ({
          uid,
          volume: talks && isSpeakingNow(uid) ? 120 : 0,
        });
        events?.onVolumes?.([level(0, ownPresence.talks && !muted)]);
        events?.onVolumes?.([...others].map(([uid, { talks }]) => level(uid, talks)));
      }, VOLUME_MS);
    },
    prepareVideo: () => {},
    setCamera(on) {
      ownPresence = { ...ownPresence, camera: on };
      sendPresence();
    },
    switchCamera: () => {},
    leave,
    release() {
      clearInterval(volumeTimer);
      leave();
    },
  };
}

interface ParticipantVideoProps {
  uid: number;
  style?: StyleProp<ViewStyle>;
}

/** An animated picture in place of a camera's video. */
export function ParticipantVideo({ uid, style }: ParticipantVideoProps) {
  const [step, setStep] = useState(0);
  useEffect(() => {
    const timer = setInterval(() => setStep((last) => last + 1), 500);
    return () => clearInterval(timer);
  }, []);
  const hue = (uid * 47 + step * 5) % 360;
  return (
    <View style={[styles.picture, { backgroundColor: `hsl(${hue}, 45%, 32%)` }, style]}>
      <Text style={[styles.face, uid === 0 && styles.ownFace]}>{uid === 0 ? '🙂' : '😊'}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  picture: { alignItems: 'center', justifyContent: 'center', overflow: 'hidden' },
  face: { fontSize: 64 },
  // While a call rings, its texts cover the middle of the player's own picture, so this emoji is below the middle.
  ownFace: { position: 'absolute', bottom: '26%' },
});
