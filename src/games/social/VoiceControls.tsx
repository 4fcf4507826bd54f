/*
 * Draws the voice controls of a table: the microphone button, the button that silences the others
 * and the push-to-talk switch. The components keep no state of their own: they read the flags of
 * one shared voice object and call its functions when the player acts, so a control looks
 * different only after new props arrive. micLook turns the flags into a text and a face, from
 * which the microphone button takes its colours, icon and labels. RoundButton and PttSwitch know
 * nothing about voice state and work from plain values and callbacks.
 */
import { type ReactNode, useEffect, useMemo } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Svg, { Circle, Defs, RadialGradient, Stop } from 'react-native-svg';
import { TableText } from '../../table/match/tableText';
import { toggleButtonProps } from '../../ui/aria';
import { useSingleTap } from '../../ui/doubleTap';
import {
  IGNORE_LONG_PRESS_PROPS,
  MultiTouchButton,
  useMultiTouchPress,
  useTouchDownUpGesture,
} from '../../ui/MultiTouchButton';
import { Pressable } from '../../ui/Pressable';
import { colors } from '../../ui/theme';
import { useReadOut } from '../../ui/useReadOut';
import { MicIcon, SpeakerIcon } from './icons';
import type { SocialVoiceState } from './socialVoice';
import { type SocialTone, VOICE_GREEN } from './tones';

/**
 * Used both as the visible note and as its accessibility label, so the two can't differ.
 */
const VOICE_OFF = 'Sesli sohbet şu an kapalı, yazarak oynayabilirsin';

/**
 * 'live' means that the microphone is on, and 'armed' that push-to-talk waits for a finger.
 * 'plain' covers every other state, including joining and not being allowed to talk.
 */
type Face = 'plain' | 'armed' | 'live';

/** Returns the text and the style of the microphone button; null if the voice chat isn't available. */
export function micLook(voice: SocialVoiceState, mutedLabel: string): { text: string; face: Face } | null {
  // The first match wins, so the order matters. A player with canTalk false sees mutedLabel even
  // if micOn is still true, and joining hides the microphone's state until it ends.
  const { ready, valid, canTalk, joining, micOn, ptt, talking, listening } = voice;
  if (!ready || !valid) return null;
  if (!canTalk) return { text: mutedLabel, face: 'plain' };
  if (joining) return { text: 'Bağlanıyor…', face: 'plain' };
  if (micOn) return { text: ptt ? 'Konuşuyorsun' : 'Mikrofonun açık', face: 'live' };
  // Reached only with micOn false. With talking and ptt true, the face is therefore 'live' while
  // micOn is true and 'armed' while it is false. Without ptt, the same player gets 'plain' here.
  if (talking && ptt) return { text: 'Basılı tut, konuş', face: 'armed' };
  if (talking) return { text: 'Mikrofonun kapalı', face: 'plain' };
  if (listening) return { text: 'Dinliyorsun · konuşmak için dokun', face: 'plain' };
  return { text: 'Sesliye katılmak için dokun', face: 'plain' };
}

interface MicButtonProps {
  voice: SocialVoiceState;
  tone: SocialTone;
  /** Diameter */
  size: number;
  /**
   * Applies to the texts, gaps and halo, but not to the button itself, whose diameter is exactly
   * size.
   */
  scale?: number;
  /** Text for a player who may not talk */
  mutedLabel?: string;
  /** Width of the note that replaces the button if the voice chat isn't available */
  noteWidth?: number;
  /**
   * Width of the state text below the button, which may wrap to two lines.
   */
  labelWidth?: number;
}

/** Enlarges the touch area, so a thumb finds the microphone without looking. */
const MIC_SLOP = 6;

/**
 * Two gestures serve the one button. The hold gesture passes finger down and finger up to pressIn
 * and pressOut, without checking canTalk or ptt here. The tap gesture calls toggleMic, but gets
 * null instead of a handler while the player may not talk or has to hold.
 */
export function MicButton(props: MicButtonProps) {
  const { voice, tone, size, scale = 1, mutedLabel = 'Elendin, yalnız dinliyorsun' } = props;
  const { noteWidth = 184 * scale, labelWidth = 160 * scale } = props;
  const { canTalk, joining, ptt, talking, toggleMic, pressIn, pressOut } = voice;
  const look = micLook(voice, mutedLabel);
  // The ptt setting alone isn't enough. Until the player is in the chat to talk, a tap must still
  // reach toggleMic, because that is how they join.
  const mustHold = ptt && talking;
  const holdGesture = useTouchDownUpGesture(MIC_SLOP, pressIn, pressOut);
  const onTap = useSingleTap(toggleMic, toggleButtonProps(look?.face === 'live'));
  const { gesture: tapGesture, press } = useMultiTouchPress(
    canTalk && !mustHold ? onTap : null,
    IGNORE_LONG_PRESS_PROPS.delayLongPress,
  );
  // Simultaneous lets both gestures recognise the same touch, where otherwise one could cancel the
  // other. The memo keeps the combined gesture the same object until one of its parts changes.
  const gestures = useMemo(() => Gesture.Simultaneous(holdGesture, tapGesture), [holdGesture, tapGesture]);
  // End push-to-talk when the button unmounts. A button that unmounts while it is pressed reports no release.
  useEffect(() => pressOut, [pressOut]);

  // This is the last hook and must stay above the early return: React needs the same hooks in
  // every render, even when look is null. That is why look is read with "?." up to here.
  useReadOut(look?.text);
  if (!look) return <VoiceOff tone={tone} scale={scale} width={noteWidth} />;
  const green = tone.dark ? VOICE_GREEN : '#16A34A';
  const { text, face } = look;
  const live = face === 'live';
  // The live face has a bright green background in both themes, so its dark ink doesn't depend on
  // the tone.
  const ink = { plain: tone.dark ? '#F4F7FC' : '#64748B', armed: green, live: '#0B2A18' }[face];
  const toggleLabel = live ? 'Mikrofonu kapat' : 'Mikrofonu aç';
  // The label names what the player can do, while the text below the button names the current
  // state. With push-to-talk, the label stays the same whether or not the microphone is on.
  const buttonLabel = mustHold ? 'Bas-konuş: konuşmak için basılı tut' : toggleLabel;
  return (
    <View style={[styles.column, { gap: 6 * scale }]}>
      <GestureDetector gesture={gestures}>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={canTalk ? buttonLabel : mutedLabel}
          aria-disabled={!canTalk}
          {...toggleButtonProps(live)}
          disabled={!canTalk}
          hitSlop={MIC_SLOP}
          quick={mustHold}
          onPress={press}
          // Without a handler for long presses, a browser cancels the press to open its context menu.
          onLongPress={mustHold ? keepHolding : undefined}
          style={({ pressed }) => [
            disc(size),
            { opacity: canTalk ? 1 : 0.6, transform: [{ scale: pressed ? 0.96 : 1 }] },
          ]}
        >
          {live ? <LiveFace size={size} halo={6 * scale} dark={tone.dark} /> : null}
          <View style={[styles.face, disc(size), !live && FACES[tone.dark ? 'dark' : 'light'][face]]}>
            {joining ? (
              <ActivityIndicator color={green} />
            ) : (
              <MicIcon size={0.42 * size} color={ink} off={face === 'plain'} />
            )}
          </View>
        </Pressable>
      </GestureDetector>
      <TableText
        size={11.5 * scale}
        numberOfLines={2}
        style={[
          styles.state,
          { width: labelWidth, lineHeight: 14 * scale, color: face === 'plain' ? tone.sub : green },
        ]}
      >
        {text}
      </TableText>
    </View>
  );
}

/**
 * This and the constants below are declared after MicButton, which works because they are read
 * during rendering, when the module has already loaded.
 */
const keepHolding = () => undefined;

/**
 * A radius of half the size makes the square a circle: size 40 gives radius 20.
 */
const disc = (size: number) => ({ width: size, height: size, borderRadius: size / 2 });

/**
 * The live entries are null because LiveFace paints that background. The face view then keeps its
 * transparent border and has no background of its own, so the gradient shows through.
 */
const FACES = {
  dark: {
    plain: { backgroundColor: '#1B2440', borderColor: 'rgba(255,255,255,0.16)' },
    armed: { backgroundColor: '#13233A', borderColor: '#3DDC84' },
    live: null,
  },
  light: {
    plain: { backgroundColor: '#FFFFFF', borderColor: '#CBD5E1' },
    armed: { backgroundColor: '#FFFFFF', borderColor: '#22C55E' },
    live: null,
  },
};

/**
 * Two layers that are rendered before the face view and so lie beneath it. The halo is shifted by
 * its own width to stay concentric: with size 80 and halo 6, it is 92 wide and starts at -6. The
 * gradient's centre at 35% and 30% puts the highlight at the upper left.
 */
const LiveFace = ({ size, halo, dark }: { size: number; halo: number; dark: boolean }) => (
  <>
    <View
      style={[
        styles.behind,
        disc(size + 2 * halo),
        { left: -halo, top: -halo, backgroundColor: `rgba(61,220,132,${dark ? 0.16 : 0.18})` },
      ]}
    />
    <View style={[styles.behind, disc(size), styles.glow]}>
      <Svg width={size} height={size}>
        <Defs>
          <RadialGradient id="social-mic" cx="35%" cy="30%" fx="35%" fy="30%" r="70%">
            <Stop offset="0" stopColor="#7EF5B4" />
            <Stop offset="0.45" stopColor="#3DDC84" />
            <Stop offset="1" stopColor="#1E9E5A" />
          </RadialGradient>
        </Defs>
        <Circle cx={size / 2} cy={size / 2} r={size / 2} fill="url(#social-mic)" />
      </Svg>
    </View>
  </>
);

const VoiceOff = ({ tone, scale, width }: { tone: SocialTone; scale: number; width: number }) => (
  <View
    accessible
    accessibilityLabel={VOICE_OFF}
    style={[
      styles.note,
      { width, gap: 8 * scale, padding: 10 * scale, borderRadius: 14 * scale, borderColor: tone.btnBorder },
    ]}
  >
    <MicIcon off size={20 * scale} color={tone.sub} />
    <TableText size={11 * scale} style={[styles.noteText, { color: tone.text }]}>
      {VOICE_OFF}
    </TableText>
  </View>
);

interface VoicePartProps {
  voice: SocialVoiceState;
  tone: SocialTone;
  scale: number;
}

/** Mutes and unmutes the other players. */
export function MuteOthersButton({ voice, tone, scale }: VoicePartProps) {
  // Silencing the table makes sense only while the voice chat is on, so there is no disabled
  // variant of the button.
  if (!voice.ready || !voice.on) return null;
  // The label offers the opposite of listenOn, and the icon shows the present state. No active
  // value is passed, so RoundButton keeps its ordinary colours in both cases.
  const { listenOn, toggleListen } = voice;
  return (
    <RoundButton
      size={40 * scale}
      tone={tone}
      label={listenOn ? 'Masanın sesini kapat' : 'Masanın sesini aç'}
      onPress={toggleListen}
    >
      <SpeakerIcon size={18 * scale} color={tone.icon} off={!listenOn} />
    </RoundButton>
  );
}

/** Switches the player's microphone at this table between open and push-to-talk. */
export const PttModeSwitch = ({ voice, ...look }: VoicePartProps & { stacked?: boolean }) =>
  voice.ready && voice.talking ? (
    <PttSwitch {...look} value={voice.ptt} onChange={voice.setPtt} disabled={!voice.canTalk} />
  ) : null;

interface PttSwitchProps {
  tone: SocialTone;
  value: boolean;
  /**
   * Receives the wanted value. The switch moves only when the owner passes it back as value.
   */
  onChange: (on: boolean) => void;
  scale?: number;
  /** Places the switch above its label. */
  stacked?: boolean;
  disabled?: boolean;
}

export function PttSwitch({ tone, value, onChange, scale = 1, stacked = false, disabled = false }: PttSwitchProps) {
  // The beside layout is at least 40 high: at scale 1, 34 is raised to 40, and the scaled height
  // takes over above a scale of about 1.18. The stacked layout has no such minimum.
  const box = stacked
    ? { width: 70 * scale, height: 48 * scale, borderRadius: 14 * scale, gap: 4 * scale }
    : { width: 124 * scale, height: Math.max(34 * scale, 40), borderRadius: 17 * scale, gap: 8 * scale };
  const [trackW, trackH] = stacked ? [32 * scale, 18 * scale] : [34 * scale, 20 * scale];
  const onColor = tone.dark ? '#3DDC84' : '#22C55E';
  const offColor = tone.dark ? 'rgba(255,255,255,0.18)' : '#CBD5E1';
  // The knob's diameter is the track's height minus the padding above and below: stacked at scale
  // 1, 18 - 4 = 14. The track is a column, so alignItems moves the knob sideways.
  const track = (
    <View
      style={{
        width: trackW,
        height: trackH,
        padding: 2 * scale,
        borderRadius: trackH / 2,
        alignItems: value ? 'flex-end' : 'flex-start',
        backgroundColor: value ? onColor : offColor,
      }}
    >
      <View style={[styles.knob, disc(trackH - 4 * scale)]} />
    </View>
  );
  const label = (
    <TableText
      size={(stacked ? 10 : 11.5) * scale}
      style={[styles.heavy, { color: tone.dark ? '#F4F7FC' : '#1B2A4A' }]}
    >
      Bas-konuş
    </TableText>
  );
  // The label comes first in both layouts. The stacked style reverses the column, which puts the
  // track on top.
  return (
    <MultiTouchButton
      accessibilityRole="switch"
      accessibilityLabel="Bas-konuş"
      aria-checked={value}
      aria-disabled={disabled}
      disabled={disabled}
      hitSlop={4}
      onPress={() => onChange(!value)}
      style={[
        styles.switch,
        box,
        stacked ? styles.stacked : styles.beside,
        { backgroundColor: tone.btn, borderColor: tone.btnBorder, opacity: disabled ? 0.5 : 1 },
      ]}
    >
      {label}
      {track}
    </MultiTouchButton>
  );
}

interface RoundButtonProps {
  size: number;
  tone: SocialTone;
  label: string;
  onPress: () => void;
  /**
   * Count shown at the top right corner. Zero hides the badge, 9 is shown as "9" and 10 as "9+".
   */
  badge?: number;
  /** Whether a toggle button is on. Undefined for other buttons. */
  active?: boolean;
  children: ReactNode;
}

/**
 * hitSlop brings the touch area of a small button up to 44: a size of 40 gets 2 more on each side.
 * From 44 upwards, it is 0, as the maximum keeps it from going negative.
 */
export function RoundButton({ size, tone, label, onPress, badge = 0, active, children }: RoundButtonProps) {
  // Used only if active is true. False and undefined both get the ordinary button colours.
  const activeStyle = { backgroundColor: tone.dark ? 'rgba(61,220,132,0.22)' : '#DCFCE7', borderColor: VOICE_GREEN };
  return (
    <MultiTouchButton
      accessibilityRole="button"
      accessibilityLabel={label}
      {...toggleButtonProps(active)}
      hitSlop={Math.max(0, (44 - size) / 2)}
      onPress={onPress}
      style={({ pressed }) => [
        styles.round,
        disc(size),
        active ? activeStyle : { backgroundColor: tone.btn, borderColor: tone.btnBorder },
        !tone.dark && styles.lifted,
        pressed && styles.pressed,
      ]}
    >
      {children}
      {badge > 0 ? (
        <View style={[styles.badge, { borderColor: tone.dark ? '#0A0A1C' : '#FFFFFF' }]}>
          <TableText size={9} style={styles.heavy}>
            {badge > 9 ? '9+' : `${badge}`}
          </TableText>
        </View>
      ) : null}
    </MultiTouchButton>
  );
}

/**
 * The layers with the style "behind" are positioned absolutely, so they take no space and don't
 * push the microphone's face aside. The badge is a circle of 16 until its text needs more width,
 * and then grows into a pill, because only its minimum width is fixed.
 */
const styles = StyleSheet.create({
  column: { alignItems: 'center' },
  face: { alignItems: 'center', justifyContent: 'center', borderWidth: 2, borderColor: 'transparent' },
  behind: { position: 'absolute' },
  glow: { boxShadow: '0 6px 14px rgba(30,158,90,0.45)' },
  state: { fontWeight: '700', textAlign: 'center' },
  heavy: { fontWeight: '900' },
  note: { flexDirection: 'row', alignItems: 'center', borderWidth: 1 },
  noteText: { flex: 1, fontWeight: '700' },
  switch: { alignItems: 'center', justifyContent: 'center', borderWidth: 1 },
  stacked: { flexDirection: 'column-reverse' },
  beside: { flexDirection: 'row' },
  knob: { backgroundColor: '#FFFFFF' },
  round: { alignItems: 'center', justifyContent: 'center', borderWidth: 1 },
  lifted: { boxShadow: '0 3px 8px rgba(27,42,74,0.12)' },
  pressed: { opacity: 0.75 },
  badge: {
    position: 'absolute',
    top: -2,
    right: -2,
    minWidth: 16,
    height: 16,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 3,
    borderRadius: 8,
    borderWidth: 1.5,
    backgroundColor: colors.primary,
  },
});
