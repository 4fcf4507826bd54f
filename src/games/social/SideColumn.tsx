/*
 * Puts the action bar, the chat and the voice controls at the positions given in boxes, without
 * measuring anything itself. The bar and the controls disappear when their box is missing, while
 * the chat always needs one. The parts come back in a fragment, so no common view wraps them.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { frameStyle, type SocialLandscapeBoxes } from './socialLayout';
import type { SocialVoiceState } from './socialVoice';
import type { SocialTone } from './tones';
import { MicButton, MuteOthersButton, PttModeSwitch } from './VoiceControls';

interface SideColumnProps {
  boxes: SocialLandscapeBoxes;
  tone: SocialTone;
  voice: SocialVoiceState;
  /** Text for a player who may not talk */
  mutedLabel?: string;
  bar: ReactNode;
  chat: ReactNode;
}

/** The right column of a table in landscape: the action bar, the chat and the voice controls */
export function SideColumn({ boxes, tone, voice, mutedLabel, bar, chat }: SideColumnProps) {
  // micLabelW sets the width of both the label and the note, so the text that replaces an
  // unavailable microphone is as wide as the label below a working one.
  const { s, controls, mic, micLabelW, toolsW } = boxes;
  return (
    <>
      {boxes.bar ? <View style={frameStyle(boxes.bar)}>{bar}</View> : null}
      <View style={frameStyle(boxes.chat)}>{chat}</View>
      {controls ? (
        <View style={[frameStyle(controls), styles.controls]}>
          <View style={styles.mic}>
            <MicButton
              voice={voice}
              tone={tone}
              size={mic}
              scale={s}
              mutedLabel={mutedLabel}
              noteWidth={micLabelW}
              labelWidth={micLabelW}
            />
          </View>
          <View style={[styles.tools, { width: toolsW, gap: 6 * s }]}>
            <MuteOthersButton voice={voice} tone={tone} scale={s} />
            <PttModeSwitch voice={voice} tone={tone} scale={s} stacked />
          </View>
        </View>
      ) : null}
    </>
  );
}

/**
 * The tools have the fixed width toolsW, and the microphone is centred in what remains of the row.
 */
const styles = StyleSheet.create({
  controls: { flexDirection: 'row', alignItems: 'center' },
  mic: { flex: 1, alignItems: 'center' },
  tools: { alignItems: 'center' },
});
