import type { ComponentType } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import type { IRtcEngine, IRtcEngineEventHandler } from 'react-native-agora';

/** Admits this phone to one channel. */
export interface VoiceTicket {
  token: string;
  channel: string;
  uid: number;
}

export interface VoiceEvents {
  onJoined?(uid: number): void;
  /** `hungUp` is true if the participant's connection was closed, not lost. */
  onLeft?(uid: number, hungUp: boolean): void;
  /** The phone has to report to the service, usually because its ticket is about to expire or already has. */
  onTicketNeeded?(): void;
  /**
   * Reports whether the channel can be reached. It can't if there has been no connection for ten seconds, either since
   * joining or since the connection was lost. The engine keeps trying for twenty minutes.
   */
  onReached?(isReachable: boolean): void;
  /** The connection has failed, or the channel doesn't accept the ticket. */
  onTrouble?(): void;
  onPicture?(uid: number, shown: boolean): void;
  /** Called every two seconds in a channel, even while another app is in the foreground and no timer runs. */
  onReport?(): void;
  /**
   * Reports how loud the voices are, every 400 milliseconds after `reportVolumes` has been called. This phone's own
   * voice is reported in a separate call.
   */
  onVolumes?(levels: readonly VoiceLevel[]): void;
}

export interface VoiceLevel {
  /** 0 or undefined for this phone. */
  uid?: number;
  /** From 0 to 255. */
  volume?: number;
  /** 0 if this phone's microphone picks up no voice. */
  vad?: number;
}

export interface VoiceJoinOptions {
  /** Publishes the microphone. Without it, the phone only listens. */
  talk: boolean;
  /** Receives the others' video. */
  video: boolean;
  camera: boolean;
}

export interface VideoSizeAndFrameRate {
  width: number;
  height: number;
  frameRate: number;
}

/** "call" is a conversation between two players, "table" a room with listeners. */
export type VoiceChatKind = 'call' | 'table';

/** The vendor's voice engine. Calls and tables take turns using it. */
export interface VoiceEngine {
  setUse(use: VoiceChatKind): void;
  /** Replaces the current events. */
  setEvents(events: VoiceEvents | null): void;
  join(ticket: VoiceTicket, options: VoiceJoinOptions): void;
  renew(token: string): void;
  /** Switches between talking and listening without leaving the channel. */
  setTalking(on: boolean): void;
  muteMicrophone(on: boolean): void;
  muteOthers(on: boolean): void;
  /** Mutes one of the others on this phone only, even while `muteOthers` is off. */
  muteOne(uid: number, on: boolean): void;
  setSpeaker(on: boolean): void;
  reportVolumes(): void;
  prepareVideo(size: VideoSizeAndFrameRate): void;
  /** Starts or stops the camera, and its transmission if a channel is joined. */
  setCamera(on: boolean): void;
  switchCamera(): void;
  leave(): void;
  release(): void;
}

const agora = () => require('react-native-agora') as typeof import('react-native-agora');

export function createVoiceEngine(appId: string, use: VoiceChatKind): VoiceEngine {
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
  const profileOf = (of: VoiceChatKind) =>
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
  let isJoined = false;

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
      isJoined = true;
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
      // Before the channel is joined, there is no audio route to switch. So set the route with which the channel will
      // start.
      if (isJoined) engine.setEnableSpeakerphone(on);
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
      // A channel that was joined without a camera doesn't start sending video on its own.
      if (isJoined) engine.updateChannelMediaOptions({ publishCameraTrack: on });
    },
    switchCamera: () => void engine.switchCamera(),
    leave() {
      isJoined = false;
      engine.leaveChannel();
    },
    release: () => engine.release(),
  };
}

interface ParticipantVideoProps {
  /** 0 shows this phone's own camera. */
  uid: number;
  style?: StyleProp<ViewStyle>;
}

/** The live video of one participant. */
export function ParticipantVideo({ uid, style }: ParticipantVideoProps) {
  const { RtcTextureView } = agora();
  const Surface = RtcTextureView as unknown as ComponentType<{ canvas: { uid: number }; style?: StyleProp<ViewStyle> }>;
  return <Surface canvas={{ uid }} style={style} />;
}
