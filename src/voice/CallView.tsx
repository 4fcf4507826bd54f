/*
 * Draws the full-screen call from the state in the call store. `CallBody` derives which videos to
 * show and whether the call is live, then hands the state to `Person`, for the name, status and
 * notes, and to `Controls`, for the buttons of the current phase. Presses go to `callActions` or,
 * for a report, to `openReport`, and the screen changes when the store does. One clock in
 * `CallBody` supplies the time, so the talk time and the chip hint count from the same second.
 */
import { useEffect } from 'react';
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import Animated, {
  cancelAnimation,
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withTiming,
} from 'react-native-reanimated';
import { openReport } from '../core/service/report';
import { useAppStore } from '../core/store';
import { groupDigits } from '../core/turkish';
import { ParticipantVideo } from '../platform/voiceEngine';
import { AppGradient } from '../ui/AppGradient';
import { Avatar } from '../ui/Avatar';
import { toggleButtonProps } from '../ui/aria';
import { formatChips } from '../ui/format';
import { useAppSafeArea } from '../ui/insets';
import { MultiTouchButton } from '../ui/MultiTouchButton';
import { useDecorReduced } from '../ui/reducedMotion';
import { useReadOut } from '../ui/useReadOut';
import { VipBadge } from '../ui/Vip';
import { callActions } from './callActions';
import { CallIcon, type CallIconName } from './callIcons';
import { chipsHint, endedForChips, formatCallTime } from './callPhase';
import { type CallState, useCallStore } from './callStore';
import { useServiceSeconds } from './useServiceSeconds';

const GOLD = '#F5C542';

/** The full-screen call, from dialling or the first ring to the end screen. */
export function CallBody() {
  const state = useCallStore();
  const insets = useAppSafeArea();
  const { width, height } = useWindowDimensions();
  const landscape = width > height;
  const padding = {
    paddingTop: insets.top + 10,
    paddingBottom: insets.bottom + (landscape ? 10 : 26),
    paddingLeft: insets.left + 14,
    paddingRight: insets.right + 14,
  };
  const { phase, kind, call, connected, remoteVideo, peerUid, previewOn, cameraOn, shopOpen } = state;
  const live = phase === 'connecting' || phase === 'active';
  const now = useServiceSeconds(live);
  const video = kind === 'video';
  // While dialling, `call` may not have a role yet, so the phase alone marks this player as the
  // caller. Later phases rely on the role.
  const caller = phase === 'dialing' || call?.role === 'caller';
  // The other player's video needs a uid above 0, because 0 stands for the player's own camera in
  // `ParticipantVideo` below.
  const peerShown = video && live && connected && remoteVideo && peerUid > 0;
  // Before the call is live, the player's own camera fills the screen. Once it is live, `ownShown`
  // puts it in the small frame instead. One needs `live` and the other needs its opposite, so uid
  // 0 is not drawn twice at a time.
  const previewShown = video && previewOn && cameraOn && !live && phase !== 'ended';
  const ownShown = video && live && cameraOn;
  // In landscape, the buttons and the player's own video are side by side. On a phone, that leaves too little space for
  // the other player's portrait.
  const isCrowded = landscape && ownShown;

  // Later elements are drawn over earlier ones: the gradient, a full-screen video with its shade,
  // the texts and buttons, and last the own camera. The empty `corner` views hold the place of a
  // missing button, so that the title doesn't slide to the edge of the top row. The own camera is
  // taken away while the chip sheet is open.
  return (
    // In a browser, the first focusable element of a new window gets the focus. If that were a button, a player who is
    // still typing could press it.
    <View tabIndex={-1} style={styles.screen}>
      <AppGradient colors={['#1D3157', '#0E1930', '#0A1122']} style={StyleSheet.absoluteFill} />
      {peerShown ? <FullScreenVideo uid={peerUid} shade={0.18} /> : null}
      {previewShown ? <FullScreenVideo uid={0} shade={0.38} /> : null}

      <View style={[styles.column, padding]}>
        <View style={styles.top}>
          {live ? (
            <MultiTouchButton
              accessibilityRole="button"
              accessibilityLabel="Görüşmeyi küçült"
              hitSlop={10}
              style={styles.corner}
              onPress={() => callActions.minimize(true)}
            >
              <CallIcon name="down" />
            </MultiTouchButton>
          ) : (
            <View style={styles.corner} />
          )}
          <Text style={styles.kind}>{video ? 'Görüntülü görüşme' : 'Sesli görüşme'}</Text>
          {caller && live && call?.pricePerMin ? (
            <BuyPill minutes={call.minutesLeft} />
          ) : (
            <View style={styles.corner} />
          )}
        </View>
        <View style={[styles.stage, landscape && styles.sideBySide, isCrowded && styles.besideCamera]}>
          <View
            style={[
              styles.middle,
              peerShown && styles.middleUp,
              peerShown && cameraOn && !landscape && styles.besideCamera,
            ]}
          >
            <Person state={state} now={now} isCaller={caller} live={live} hidesPortrait={peerShown || isCrowded} />
          </View>
          <Controls state={state} />
        </View>
      </View>

      {ownShown && !shopOpen ? <ParticipantVideo uid={0} style={[styles.ownCamera, { top: insets.top + 56 }]} /> : null}
    </View>
  );
}

/**
 * Covers the screen with a video and a dark layer, which keeps the light texts readable. `shade`
 * is the opacity of that layer: 0.18 lets more of the other player through than the 0.38 used for
 * the own preview.
 */
const FullScreenVideo = ({ uid, shade }: { uid: number; shade: number }) => (
  <>
    <ParticipantVideo uid={uid} style={StyleSheet.absoluteFill} />
    <View style={[StyleSheet.absoluteFill, { backgroundColor: `rgba(6,12,28,${shade})` }]} />
  </>
);

/**
 * Opens the chip sheet and shows how long the chips last. With `minutes` undefined, only “Çip al”
 * appears, 12 gives “≈ 12 dk”, and 0 gives “son dk”, so undefined and 0 must stay distinct.
 */
function BuyPill({ minutes }: { minutes?: number }) {
  return (
    <MultiTouchButton
      accessibilityRole="button"
      accessibilityLabel={minutes === undefined ? 'Çip al' : `Çip al, yaklaşık ${minutes} dakika daha`}
      style={styles.buy}
      onPress={() => callActions.openShop(true)}
    >
      <Text style={styles.buyText}>Çip al</Text>
      {minutes === undefined ? null : (
        <Text style={styles.buyMinutes}>{minutes > 0 ? `≈ ${groupDigits(minutes)} dk` : 'son dk'}</Text>
      )}
    </MultiTouchButton>
  );
}

/**
 * Returns an empty string for an active call, because `Person` shows the talk time in that place.
 * `Person` also reads the text out, so a change here changes what a screen reader says.
 */
function statusText({ phase, kind, endText }: CallState): string {
  const video = kind === 'video';
  // The default covers dialling and connecting, which share one text.
  switch (phase) {
    case 'outgoing':
      return video ? 'Görüntülü aranıyor…' : 'Sesli aranıyor…';
    case 'incoming':
      return video ? 'Seni görüntülü arıyor' : 'Seni sesli arıyor';
    case 'ended':
      return endText || 'Arama sona erdi';
    case 'active':
      return '';
    default:
      return 'Bağlanıyor…';
  }
}

interface PersonProps {
  state: CallState;
  /**
   * Service time in seconds, on the same scale as `answeredAt` and `paidUntil`, since differences
   * between them are used as durations.
   */
  now: number;
  /**
   * Decides whether the chip hint can appear, as only the caller pays.
   */
  isCaller: boolean;
  live: boolean;
  /** Whether videos take the place of the portrait. */
  hidesPortrait: boolean;
}

/**
 * Shows who the call is with and what state it is in. The notes below the status depend on the
 * phase: the price while ringing out, who pays while ringing in, and a switched-off camera during
 * an active video call. The hint about chips offers a button to buy more only when `chipsHint`
 * sets `warn`.
 */
function Person({ state, now, isCaller, live, hidesPortrait }: PersonProps) {
  const { phase, call, peer, kind, remoteVideo } = state;
  const { width, height } = useWindowDimensions();
  // The portrait takes 30% of the window's shorter side, up to 132. A window of 390 by 844 gives
  // 117, and one of 800 by 1280 would give 240, so it gets 132. Using the shorter side keeps the
  // size the same when the phone is turned.
  const size = Math.round(Math.min(132, 0.3 * Math.min(width, height)));
  // An unknown price counts as 0, which hides the price note.
  const price = call?.pricePerMin ?? 0;
  // Stays empty until the call is active and has an answer time, and the status text is then used
  // instead. With `now` at 1065 and an answer at 1000, `formatCallTime` gets 65.
  const talkTime = phase === 'active' && call?.answeredAt ? formatCallTime(now - Number(call.answeredAt)) : '';
  // The timer isn't announced, because that would drown out the other player's voice.
  useReadOut(!talkTime && statusText(state));
  // Without `paidUntil`, `now` takes its place and `secondsToNext` becomes 0. With `paidUntil` at
  // 1030 and `now` at 1000, it is 30.
  const hint =
    isCaller && live && call
      ? chipsHint({ pricePerMin: price, minutesLeft: call.minutesLeft, secondsToNext: (call.paidUntil ?? now) - now })
      : null;
  // A report needs the other player's id. If the call was answered from a notification, the name is known before the
  // id.
  const canReport =
    peer !== null && peer.id !== '' && (phase === 'incoming' || phase === 'active' || phase === 'ended');

  return (
    <>
      {hidesPortrait ? null : (
        <View style={[styles.portrait, { width: size, height: size }]}>
          <Pulse size={size} on={phase === 'outgoing' || phase === 'incoming'} />
          <View style={[styles.ring, { borderRadius: size / 2 }]}>
            <Avatar uri={peer?.avatarUrl} gender={call?.peer?.gender} size={size - 8} />
          </View>
        </View>
      )}
      <View style={styles.nameRow}>
        <Text numberOfLines={1} style={styles.name}>
          {peer?.name || 'Oyuncu'}
        </Text>
        {call?.peer?.isVip ? <VipBadge size="xs" /> : null}
      </View>
      <Text style={[styles.status, phase === 'ended' && styles.statusEnded]}>{talkTime || statusText(state)}</Text>
      {phase === 'outgoing' && price > 0 ? (
        <Text style={styles.note}>Dakikası {formatChips(price)} çip · ücret o açınca başlar</Text>
      ) : null}
      {phase === 'incoming' ? <Text style={styles.note}>Görüşme ücretini arayan öder</Text> : null}
      {canReport ? (
        <MultiTouchButton
          accessibilityRole="button"
          accessibilityLabel="Şikayet et"
          hitSlop={10}
          onPress={() => openReport(peer, 'call', { refId: call?.id ?? '' })}
        >
          <Text style={styles.report}>⚑ Şikayet et</Text>
        </MultiTouchButton>
      ) : null}
      {phase === 'active' && kind === 'video' && !remoteVideo ? (
        <Text style={styles.note}>Karşı tarafın kamerası kapalı</Text>
      ) : null}
      {hint ? (
        <View style={[styles.hint, hint.warn && styles.hintWarn]}>
          <Text style={styles.hintText}>{hint.text}</Text>
          {hint.warn ? (
            <MultiTouchButton
              accessibilityRole="button"
              style={styles.hintBuy}
              onPress={() => callActions.openShop(true)}
            >
              <Text style={styles.hintBuyText}>Çip al</Text>
            </MultiTouchButton>
          ) : null}
        </View>
      ) : null}
    </>
  );
}

/**
 * Picks one of three sets of buttons: reject and answer for an incoming call, redial or buy and
 * close for an ended one, and the call controls for the other phases. The first two return early,
 * so the code after them can assume that the call is neither incoming nor ended.
 */
function Controls({ state }: { state: CallState }) {
  const { phase, kind, speaker, cameraOn, muted, call } = state;
  // Read from the app store through a selector, so the end screen can change from “Çip al” to
  // “Tekrar ara” as soon as a purchase raises the balance.
  const chips = useAppStore((store) => store.user.chips);
  const video = kind === 'video';
  if (phase === 'incoming') {
    return (
      // Without this key, React would reuse the “Aç” button as “Kapat”. A screen reader would keep its focus there, and
      // a second tap would hang up.
      <View key="answer" style={[styles.row, styles.answer]}>
        <RoundButton icon="hangup" label="Reddet" tone="red" size={70} onPress={() => void callActions.decline()} />
        <RoundButton
          icon={video ? 'cam' : 'phone'}
          label="Aç"
          tone="green"
          size={70}
          onPress={() => void callActions.accept()}
        />
      </View>
    );
  }
  if (phase === 'ended') {
    const price = call?.pricePerMin ?? 0;
    // Redialling needs enough chips for one minute. At 50 chips a minute, a balance of 50 allows
    // it, and 49 leads to the chip sheet. The check for a price above 0 matters, because an
    // unknown price counts as 0 and any balance would then be enough.
    const canRedial = price > 0 && chips >= price;
    return (
      <View style={styles.endButtons}>
        {endedForChips(call) ? (
          <MultiTouchButton
            accessibilityRole="button"
            style={styles.gold}
            onPress={() => (canRedial ? void callActions.redial() : callActions.openShop(true))}
          >
            <Text style={styles.goldText}>{canRedial ? 'Tekrar ara' : 'Çip al'}</Text>
          </MultiTouchButton>
        ) : null}
        <MultiTouchButton accessibilityRole="button" style={styles.plain} onPress={callActions.dismiss}>
          <Text style={styles.plainText}>Kapat</Text>
        </MultiTouchButton>
      </View>
    );
  }
  // Before the call is live, the buttons for the microphone and for flipping the camera are left
  // out. The speaker and, in a video call, the camera can already be switched.
  const live = phase === 'connecting' || phase === 'active';
  // The button that ends the call doesn't appear where “Aç” was. Players tap again if a slow connection delays the
  // response, and would hang up by mistake.
  return (
    <View style={styles.rows}>
      <View style={styles.row}>
        {live ? (
          <RoundButton
            icon={muted ? 'micOff' : 'mic'}
            label={muted ? 'Ses kapalı' : 'Mikrofon'}
            active={muted}
            onPress={callActions.toggleMute}
          />
        ) : null}
        <RoundButton
          icon={speaker ? 'speaker' : 'speakerOff'}
          label="Hoparlör"
          active={speaker}
          isOn={speaker}
          onPress={callActions.toggleSpeaker}
        />
        {video ? (
          <RoundButton
            icon={cameraOn ? 'cam' : 'camOff'}
            label="Kamera"
            active={!cameraOn}
            isOn={cameraOn}
            onPress={() => void callActions.toggleCamera()}
          />
        ) : null}
        {live && video && cameraOn ? (
          <RoundButton icon="flip" label="Çevir" onPress={callActions.switchCamera} />
        ) : null}
      </View>
      <RoundButton icon="hangup" label="Kapat" tone="red" size={70} onPress={() => void callActions.hangup()} />
    </View>
  );
}

interface RoundButtonProps {
  icon: CallIconName;
  label: string;
  onPress: () => void;
  /**
   * Red and green are fixed colours. “glass”, the default, is translucent and changes with
   * `active`.
   */
  tone?: 'glass' | 'red' | 'green';
  /**
   * Turns a glass button into a light disc with a dark icon. It marks what the player should
   * notice, not always what is on: the microphone and camera buttons light up when they are off.
   * It has no effect on red and green buttons.
   */
  active?: boolean;
  /** The state that a screen reader announces, for buttons whose label doesn't show it. */
  isOn?: boolean;
  /**
   * Diameter of the disc, without the label below it.
   */
  size?: number;
}

/**
 * “glass” has no entry, because its colour depends on `active`. A new tone needs one here, or its
 * disc gets no colour.
 */
const TONES = { red: '#E5484D', green: '#2BB673' };

/**
 * A round icon button with its label below. The icon scales with the disc at 42% of its diameter:
 * 26 for the default 62, and 29 for the 70 of the answer and hang-up buttons.
 */
export function RoundButton(props: RoundButtonProps) {
  const { icon, label, onPress, tone = 'glass', active = false, isOn, size = 62 } = props;
  const glass = active ? 'rgba(255,255,255,0.94)' : 'rgba(255,255,255,0.16)';
  // A white icon would vanish on the light disc of an active glass button, so that case alone gets
  // dark ink.
  const ink = tone === 'glass' && active ? '#14223F' : '#FFFFFF';
  return (
    <MultiTouchButton
      accessibilityRole="button"
      accessibilityLabel={label}
      {...toggleButtonProps(isOn)}
      style={styles.button}
      onPress={onPress}
    >
      <View
        style={[
          styles.disc,
          {
            width: size,
            height: size,
            borderRadius: size / 2,
            backgroundColor: tone === 'glass' ? glass : TONES[tone],
          },
        ]}
      >
        <CallIcon name={icon} size={Math.round(0.42 * size)} color={ink} />
      </View>
      <Text numberOfLines={1} style={styles.buttonLabel}>
        {label}
      </Text>
    </MultiTouchButton>
  );
}

/**
 * A disc that grows and fades behind the portrait while the phone rings. Its style positions it
 * absolutely, so it takes no space, and `Person` renders it before the avatar, which therefore
 * covers its middle.
 */
export function Pulse({ size, on }: { size: number; on: boolean }) {
  const reduced = useDecorReduced();
  const pulse = useSharedValue(0);
  // Players who have decorative motion reduced get no pulse at all, rather than a still disc.
  const isPulsing = on && !reduced;
  useEffect(() => {
    if (!isPulsing) return;
    // The count of -1 repeats without end. The repeat doesn't reverse, so after 1.6 seconds the
    // value jumps from 1 back to 0. The jump can't be seen, because the disc is fully transparent
    // at 1.
    pulse.value = withRepeat(withTiming(1, { duration: 1600, easing: Easing.out(Easing.quad) }), -1);
    // An endless animation has to be cancelled when the pulse stops or unmounts. The reset to 0
    // lets the next pulse start small; from 1, an animation towards 1 would have nowhere to go.
    return () => {
      cancelAnimation(pulse);
      pulse.value = 0;
    };
  }, [isPulsing, pulse]);
  // At 0 the disc has the portrait's size and an opacity of 0.55. Halfway it is 1.275 times as
  // large at 0.275, and at 1 it is 1.55 times as large and invisible.
  const style = useAnimatedStyle(() => ({
    opacity: 0.55 * (1 - pulse.value),
    transform: [{ scale: 1 + 0.55 * pulse.value }],
  }));
  // This return has to stay below the hooks, because React needs the same hooks in each render,
  // whether or not the disc shows.
  if (!isPulsing) return null;
  return <Animated.View style={[styles.pulse, { width: size, height: size, borderRadius: size / 2 }, style]} />;
}

/**
 * Some sizes depend on each other. `ownCamera` is 104 wide and 14 from the right edge, so it
 * reaches 118 inwards. The column's own padding of 14 plus the 112 of `besideCamera` makes 126,
 * which leaves a gap of 8 when the right inset is 0. Change the camera's width and that padding
 * together, or the texts can run under the video.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: '#0A1122' },
  column: { flex: 1 },
  stage: { flex: 1 },
  // In landscape, the buttons are beside the other player's name, because a phone has no space for them below it.
  sideBySide: { flexDirection: 'row', alignItems: 'center' },
  top: { minHeight: 40, flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  corner: { minWidth: 44, height: 40, alignItems: 'center', justifyContent: 'center' },
  kind: { color: 'rgba(255,255,255,0.8)', fontSize: 14, fontWeight: '700' },
  buy: { alignItems: 'center', paddingHorizontal: 12, paddingVertical: 5, borderRadius: 16, backgroundColor: GOLD },
  buyText: { color: '#3A2704', fontSize: 12, fontWeight: '900' },
  buyMinutes: { color: '#5A3F0A', fontSize: 10, fontWeight: '700' },
  middle: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 8 },
  middleUp: { justifyContent: 'flex-start', paddingTop: 18 },
  besideCamera: { paddingRight: 112 },
  portrait: { alignItems: 'center', justifyContent: 'center', marginBottom: 12 },
  ring: { padding: 2, borderWidth: 2, borderColor: GOLD },
  pulse: { position: 'absolute', backgroundColor: GOLD },
  nameRow: { flexDirection: 'row', alignItems: 'center', gap: 8, maxWidth: '86%' },
  name: { flexShrink: 1, color: '#FFFFFF', fontSize: 26, fontWeight: '800' },
  status: { color: GOLD, fontSize: 16, fontWeight: '700', textAlign: 'center', fontVariant: ['tabular-nums'] },
  statusEnded: { color: 'rgba(255,255,255,0.86)' },
  note: { color: 'rgba(255,255,255,0.66)', fontSize: 13, textAlign: 'center' },
  report: { color: 'rgba(255,255,255,0.6)', fontSize: 13, padding: 6 },
  hint: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    marginTop: 8,
    paddingHorizontal: 14,
    paddingVertical: 8,
    borderRadius: 14,
    backgroundColor: 'rgba(255,255,255,0.12)',
  },
  hintWarn: { backgroundColor: 'rgba(229,72,77,0.88)' },
  hintText: { flexShrink: 1, color: '#FFFFFF', fontSize: 13, fontWeight: '600' },
  hintBuy: { paddingHorizontal: 10, paddingVertical: 5, borderRadius: 10, backgroundColor: '#FFFFFF' },
  hintBuyText: { color: '#B4262B', fontSize: 12, fontWeight: '900' },
  // In landscape the buttons are on the right, and this width keeps “Kapat” away from where “Aç” was.
  rows: { minWidth: 240, alignItems: 'center', gap: 18 },
  row: { flexDirection: 'row', justifyContent: 'center', gap: 10 },
  answer: { gap: 72 },
  button: { width: 76, alignItems: 'center', gap: 6 },
  disc: { alignItems: 'center', justifyContent: 'center' },
  buttonLabel: { color: 'rgba(255,255,255,0.86)', fontSize: 12, fontWeight: '600' },
  endButtons: { alignItems: 'center', gap: 12 },
  gold: { minWidth: 220, alignItems: 'center', paddingVertical: 14, borderRadius: 26, backgroundColor: GOLD },
  goldText: { color: '#3A2704', fontSize: 16, fontWeight: '900' },
  plain: {
    minWidth: 220,
    alignItems: 'center',
    paddingVertical: 12,
    borderRadius: 26,
    backgroundColor: 'rgba(255,255,255,0.14)',
  },
  plainText: { color: '#FFFFFF', fontSize: 15, fontWeight: '700' },
  ownCamera: {
    position: 'absolute',
    right: 14,
    width: 104,
    height: 150,
    borderRadius: 16,
    borderWidth: 2,
    borderColor: GOLD,
    overflow: 'hidden',
  },
});
