import type { ComponentType } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import type { IRtcEngine, IRtcEngineEventHandler } from 'react-native-agora';

/** What lets this phone into one channel. */
export interface VoiceTicket {
  token: string;
  channel: string;
  uid: number;
}

export interface VoiceEvents {
  onJoined?(uid: number): void;
  /** `hungUp` is false when the other one merely dropped out. */
  onLeft?(uid: number, hungUp: boolean): void;
  /** The ticket is about to run out, or already has. */
  onTicketNeeded?(): void;
  /**
   * Whether there is a way to the channel. False ten seconds after joining without one, and when a line that stood has been
   * gone for as long; the engine goes on trying.
   */
  onReached?(isThere: boolean): void;
  /** The connection failed, or the channel doesn't take the ticket any more. */
  onTrouble?(): void;
  onPicture?(uid: number, shown: boolean): void;
  /** Every two seconds in a channel, also behind another app, where no timer runs. */
  onReport?(): void;
  /** How loud the voices are, several times a second: this phone's in a report of its own, then all the others'. */
  onVolumes?(levels: readonly VoiceLevel[]): void;
}

export interface VoiceLevel {
  /** 0 or nothing for this phone. */
  uid?: number;
  /** From 0 to 255. */
  volume?: number;
  /** 0 when the phone's own microphone hears no voice in the noise. */
  vad?: number;
}

export interface JoinOptions {
  /** Publishes the microphone; without it the phone only listens. */
  talk: boolean;
  /** Shows the others' pictures. */
  video: boolean;
  camera: boolean;
}

export interface PictureSize {
  width: number;
  height: number;
  frameRate: number;
}

/** "call" is a talk between two, "table" a room with listeners. */
export type VoiceUse = 'call' | 'table';

/** One voice engine of the vendor's; calls and tables use it in turn. */
export interface VoiceEngine {
  setUse(use: VoiceUse): void;
  /** Takes the place of the events given before. */
  setEvents(events: VoiceEvents | null): void;
  join(ticket: VoiceTicket, options: JoinOptions): void;
  renew(token: string): void;
  /** Turns a listener into a talker and back, without leaving the channel. */
  setTalking(on: boolean): void;
  muteMicrophone(on: boolean): void;
  muteOthers(on: boolean): void;
  /** Silences one of the others for this phone alone, whatever the rest does. */
  muteOne(uid: number, on: boolean): void;
  setSpeaker(on: boolean): void;
  reportVolumes(): void;
  prepareVideo(size: PictureSize): void;
  /** Starts or stops the camera, and sends its picture when a channel is joined. */
  setCamera(on: boolean): void;
  switchCamera(): void;
  leave(): void;
  release(): void;
}

const agora = () => require('react-native-agora') as typeof import('react-native-agora');

export function createVoiceEngine(appId: string, use: VoiceUse): VoiceEngine {
  const {
    AudioScenarioType,
    ChannelProfileType,
    ClientRoleType,
    ConnectionChangedReasonType,
    ConnectionStateType,
    createAgoraRtcEngine,
    RemoteVideoState,
    UserOfflineReasonType,
  } = agora();
  const profileOf = (of: VoiceUse) =>
    of === 'call' ? ChannelProfileType.ChannelProfileCommunication : ChannelProfileType.ChannelProfileLiveBroadcasting;
  const roleOf = (talk: boolean) => (talk ? ClientRoleType.ClientRoleBroadcaster : ClientRoleType.ClientRoleAudience);
  const refusals = [
    ConnectionChangedReasonType.ConnectionChangedTokenExpired,
    ConnectionChangedReasonType.ConnectionChangedInvalidToken,
    ConnectionChangedReasonType.ConnectionChangedBannedByServer,
  ];

  const engine: IRtcEngine = createAgoraRtcEngine();
  engine.initialize({
    appId,
    channelProfile: profileOf(use),
    audioScenario: use === 'table' ? AudioScenarioType.AudioScenarioChatroom : AudioScenarioType.AudioScenarioDefault,
  });

  const handlersFor = (events: VoiceEvents): IRtcEngineEventHandler => ({
    onUserJoined: (_connection, uid) => events.onJoined?.(uid),
    onUserOffline: (_connection, uid, reason) => events.onLeft?.(uid, reason === UserOfflineReasonType.UserOfflineQuit),
    onTokenPrivilegeWillExpire: () => events.onTicketNeeded?.(),
    onRequestToken: () => events.onTicketNeeded?.(),
    onConnectionLost: () => events.onReached?.(false),
    onConnectionStateChanged: (_connection, state, reason) => {
      if (state === ConnectionStateType.ConnectionStateConnected) events.onReached?.(true);
      if (state === ConnectionStateType.ConnectionStateFailed || refusals.includes(reason)) events.onTrouble?.();
    },
    onRemoteVideoStateChanged: (_connection, uid, state) =>
      events.onPicture?.(
        uid,
        state === RemoteVideoState.RemoteVideoStateStarting || state === RemoteVideoState.RemoteVideoStateDecoding,
      ),
    onRtcStats: () => events.onReport?.(),
    onAudioVolumeIndication: (_connection, speakers) => events.onVolumes?.(speakers ?? []),
  });

  let handlers: IRtcEngineEventHandler | null = null;
  let joined = false;

  return {
    setUse: (next) => void engine.setChannelProfile(profileOf(next)),
    setEvents(events) {
      if (handlers) engine.unregisterEventHandler(handlers);
      handlers = events && handlersFor(events);
      if (handlers) engine.registerEventHandler(handlers);
    },
    join({ token, channel, uid }, { talk, video, camera }) {
      const result = engine.joinChannel(token, channel, uid, {
        clientRoleType: roleOf(talk),
        publishMicrophoneTrack: talk,
        publishCameraTrack: camera,
        autoSubscribeAudio: true,
        autoSubscribeVideo: video,
      });
      if (result < 0) throw new Error(`voice_join_${result}`);
      joined = true;
    },
    renew: (token) => void engine.renewToken(token),
    setTalking(on) {
      engine.setClientRole(roleOf(on));
      engine.updateChannelMediaOptions({ clientRoleType: roleOf(on), publishMicrophoneTrack: on });
    },
    muteMicrophone: (on) => void engine.muteLocalAudioStream(on),
    muteOthers: (on) => void engine.muteAllRemoteAudioStreams(on),
    muteOne: (uid, on) => void engine.adjustUserPlaybackSignalVolume(uid, on ? 0 : 100),
    setSpeaker(on) {
      // Before the channel is joined there is no route to switch yet, only the one to begin with.
      if (joined) engine.setEnableSpeakerphone(on);
      else engine.setDefaultAudioRouteToSpeakerphone(on);
    },
    reportVolumes: () => void engine.enableAudioVolumeIndication(400, 3, true),
    prepareVideo({ width, height, frameRate }) {
      engine.enableVideo();
      engine.setVideoEncoderConfiguration({ dimensions: { width, height }, frameRate });
    },
    setCamera(on) {
      engine.enableLocalVideo(on);
      engine.muteLocalVideoStream(!on);
      if (on) engine.startPreview();
      // A channel joined without a camera doesn't send its picture by itself.
      if (joined) engine.updateChannelMediaOptions({ publishCameraTrack: on });
    },
    switchCamera: () => void engine.switchCamera(),
    leave() {
      joined = false;
      engine.leaveChannel();
    },
    release: () => engine.release(),
  };
}

interface VoicePictureProps {
  /** 0 shows this phone's own camera. */
  uid: number;
  style?: StyleProp<ViewStyle>;
}

/** The moving picture of one of those who talk. */
export function VoicePicture({ uid, style }: VoicePictureProps) {
  const { RtcTextureView } = agora();
  const Surface = RtcTextureView as unknown as ComponentType<{ canvas: { uid: number }; style?: StyleProp<ViewStyle> }>;
  return <Surface canvas={{ uid }} style={style} />;
}
