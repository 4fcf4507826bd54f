import { useEffect, useState } from 'react';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { WS_HOST } from '../core/buildConfig';
import type {
  JoinOptions,
  VideoSize,
  VoiceEngine,
  VoiceEvents,
  VoiceLevel,
  VoiceTicket,
  VoiceUse,
} from './voiceEngine';

export type { JoinOptions, VideoSize, VoiceEngine, VoiceEvents, VoiceLevel, VoiceTicket, VoiceUse };

/** The state that a window shares with the others in its channel. */
interface Presence {
  talks: boolean;
  camera: boolean;
}

const QUIET: Presence = { talks: false, camera: false };
const VOLUME_MS = 400;
/** The close code of a connection that was lost without a close frame. */
const BROKEN = 1006;
const AGAIN_MS = 1000;

/**
 * Simulates who is speaking. No sound travels between windows, so everyone with an open microphone speaks from time to
 * time.
 */
const speaksNow = (uid: number) => (Math.floor(Date.now() / 1700) + uid) % 3 !== 0;

let isTold = false;

/** Without this notice, players who pay for a call, or read that the table can hear them, would wait for a reply. */
async function tellOfSilence() {
  if (isTold) return;
  isTold = true;
  const { showPageNote } = await import('./browserDialog');
  showPageNote('Tarayıcı denemesi: ses ve görüntü iletilmez.');
}

/**
 * Replaces the vendor's voice engine in the browser. It knows who is in the channel and what they do, but transmits no
 * sound or video.
 */
export function createVoiceEngine(_appId: string, _use: VoiceUse): VoiceEngine {
  const others = new Map<number, Presence>();
  let events: VoiceEvents | null = null;
  let socket: WebSocket | null = null;
  let mine = QUIET;
  let muted = false;
  let volumes: ReturnType<typeof setInterval> | undefined;
  let again: ReturnType<typeof setTimeout> | undefined;

  const tell = () => {
    if (socket?.readyState !== WebSocket.OPEN) return;
    const talks = mine.talks && !muted;
    if (talks) void tellOfSilence();
    socket.send(JSON.stringify({ type: 'state', state: { talks, camera: mine.camera } }));
  };

  function note(uid: number, state: Partial<Presence> | null) {
    const before = others.get(uid) ?? QUIET;
    const now = { ...QUIET, ...state };
    others.set(uid, now);
    if (before.camera !== now.camera) events?.onPicture?.(uid, now.camera);
  }

  function leave() {
    clearTimeout(again);
    const left = socket;
    socket = null;
    others.clear();
    left?.close();
  }

  function join(ticket: VoiceTicket, { talk, camera }: JoinOptions) {
    leave();
    mine = { talks: talk, camera };
    enter(ticket);
  }

  function enter(ticket: VoiceTicket) {
    const opened = new WebSocket(`${WS_HOST}/voice`);
    socket = opened;
    opened.onopen = () => opened.send(JSON.stringify({ type: 'enter', token: ticket.token }));
    opened.onmessage = ({ data }) => {
      if (socket !== opened) return;
      const { type, uid, state, hungUp } = JSON.parse(String(data));
      if (type === 'entered') {
        // After a lost connection, the service sends a new list of those who are still there.
        for (const other of others.keys()) events?.onLeft?.(other, false);
        others.clear();
        tell();
      }
      if (type === 'refused') events?.onTrouble?.();
      if (type === 'renew') events?.onTicketNeeded?.();
      if (type === 'report') events?.onReport?.();
      if (type === 'joined') events?.onJoined?.(uid);
      if (type === 'joined' || type === 'state') note(uid, state);
      if (type === 'left') {
        others.delete(uid);
        events?.onLeft?.(uid, hungUp);
      }
    };
    opened.onclose = ({ code }) => {
      if (socket !== opened) return;
      again = setTimeout(() => enter(ticket), AGAIN_MS);
      if (code !== BROKEN) events?.onTrouble?.();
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
      mine = { ...mine, talks: on };
      tell();
    },
    muteMicrophone(on) {
      muted = on;
      tell();
    },
    muteOthers: () => {},
    muteOne: () => {},
    setSpeaker: () => {},
    reportVolumes() {
      clearInterval(volumes);
      volumes = setInterval(() => {
        const level = (uid: number, talks: boolean): VoiceLevel => ({ uid, volume: talks && speaksNow(uid) ? 120 : 0 });
        events?.onVolumes?.([level(0, mine.talks && !muted)]);
        events?.onVolumes?.([...others].map(([uid, { talks }]) => level(uid, talks)));
      }, VOLUME_MS);
    },
    prepareVideo: () => {},
    setCamera(on) {
      mine = { ...mine, camera: on };
      tell();
    },
    switchCamera: () => {},
    leave,
    release() {
      clearInterval(volumes);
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
  const [turn, setTurn] = useState(0);
  useEffect(() => {
    const timer = setInterval(() => setTurn((last) => last + 1), 500);
    return () => clearInterval(timer);
  }, []);
  const hue = (uid * 47 + turn * 5) % 360;
  return (
    <View style={[styles.picture, { backgroundColor: `hsl(${hue}, 45%, 32%)` }, style]}>
      <Text style={[styles.face, uid === 0 && styles.ownFace]}>{uid === 0 ? '🙂' : '😊'}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  picture: { alignItems: 'center', justifyContent: 'center', overflow: 'hidden' },
  face: { fontSize: 64 },
  // While a call rings, its texts are shown over the middle of this picture.
  ownFace: { position: 'absolute', bottom: '26%' },
});
