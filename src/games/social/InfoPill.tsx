/*
 * Draws a small rounded label with an icon and one line of text, of which one part can be
 * emphasized. Colours come from the tone unless the caller passes its own.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { TableText } from '../../table/match/tableText';
import { LineText } from './LineText';
import type { SocialTone } from './tones';

interface InfoPillProps {
  tone: SocialTone;
  scale?: number;
  icon: ReactNode;
  text: string;
  /** The part of the text to emphasize */
  strong?: string;
  /** Takes the rest of the row's width. */
  flex?: boolean;
  bg?: string;
  border?: string;
  color?: string;
}

export function InfoPill({ tone, scale = 1, icon, text, strong, flex = false, bg, border, color }: InfoPillProps) {
  // Finds the first occurrence only. For "Dün gece İrem öldü" and "İrem" it is 9, so the text
  // splits into 0–9, the name, and the rest from 13. If the part is absent or not found, -1 leaves
  // the text plain.
  const strongStart = strong ? text.indexOf(strong) : -1;
  const pillStyle = {
    height: 26 * scale,
    borderRadius: 13 * scale,
    paddingHorizontal: 9 * scale,
    gap: 5 * scale,
    backgroundColor: bg ?? tone.pill,
    borderColor: border ?? tone.pillBorder,
  };
  // The label makes the pill one element for a screen reader, which reads the sentence whole
  // despite the split.
  return (
    <View accessible accessibilityLabel={text} style={[styles.pill, pillStyle, flex && styles.flex]}>
      {icon}
      <LineText
        size={11.5 * scale}
        adjustsFontSizeToFit={flex}
        minimumFontScale={0.8}
        style={[styles.text, { color: color ?? tone.pillText }, flex && styles.shrink]}
      >
        {strongStart < 0 || !strong ? (
          text
        ) : (
          <>
            {text.slice(0, strongStart)}
            <TableText style={[styles.strong, { color: tone.dark ? '#FFFFFF' : '#121826' }]}>{strong}</TableText>
            {text.slice(strongStart + strong.length)}
          </>
        )}
      </LineText>
    </View>
  );
}

const styles = StyleSheet.create({
  pill: { flexDirection: 'row', alignItems: 'center', borderWidth: 1 },
  flex: { flex: 1 },
  shrink: { flexShrink: 1 },
  text: { fontWeight: '700' },
  strong: { fontWeight: '900' },
});
