import { useEffect, useRef, useState } from 'react';
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { isOwnLine } from '../../core/ownLines';
import { briefName, SEAT_LETTERS } from './seatNames';
import type { ChatLine } from './tableChat';

interface ChatTickerProps {
  lines: readonly ChatLine[];
  /** The service has answered: what stands there now was said before the player came. */
  loaded: boolean;
  top: number;
  left: number;
}

const SHOWN_MS = 6000;
const MOST = 2;

/** What is said at the table, for as long as it takes to read it. */
export function ChatTicker({ lines, loaded, top, left }: ChatTickerProps) {
  const window = useWindowDimensions();
  const seen = useRef<Set<string> | null>(null);
  /** What the player has said and the service hasn't told yet. */
  const said = useRef<string[]>([]);
  const [shown, setShown] = useState<readonly { line: ChatLine; at: number }[]>([]);

  useEffect(() => {
    if (!loaded && lines.length === 0) return;
    // The player's own first words may come before the table's history.
    seen.current ??= new Set(loaded ? lines.map(({ id }) => id) : []);
    const known = seen.current;
    const fresh = lines.filter((line) => !known.has(line.id) && !isRepeat(line, said.current));
    for (const { id } of lines) known.add(id);
    if (fresh.length === 0) return;
    const at = performance.now();
    setShown((before) => [...before, ...fresh.map((line) => ({ line, at }))].slice(-MOST));
  }, [lines, loaded]);

  useEffect(() => {
    if (shown.length === 0) return;
    const timer = setTimeout(
      () => setShown((before) => before.filter(({ at }) => performance.now() - at <= SHOWN_MS)),
      shown[0].at + SHOWN_MS + 20 - performance.now(),
    );
    return () => clearTimeout(timer);
  }, [shown]);

  const maxWidth = window.width > window.height ? Math.min(320, Math.round(0.3 * window.width)) : 320;
  return (
    <View style={[styles.ticker, { top, left, maxWidth }]}>
      {shown.map(({ line: { id, text } }) => {
        const speaker = Math.max(0, text.indexOf(': '));
        return (
          <View key={id} style={styles.bubble}>
            <Text numberOfLines={2} style={styles.text}>
              <Text style={styles.speaker}>{briefName(text.slice(0, speaker), SEAT_LETTERS)}</Text>
              {text.slice(speaker)}
            </Text>
          </View>
        );
      })}
    </View>
  );
}

/** True for the service's copy of words that the player has seen as they were sent. */
function isRepeat(line: ChatLine, said: string[]): boolean {
  if (isOwnLine(line)) {
    said.push(line.text);
    return false;
  }
  const place = said.indexOf(line.text);
  if (place !== -1) said.splice(place, 1);
  return place !== -1;
}

const styles = StyleSheet.create({
  ticker: { position: 'absolute', zIndex: 50, elevation: 15, alignItems: 'flex-start', gap: 4, pointerEvents: 'none' },
  bubble: {
    maxWidth: '100%',
    paddingVertical: 6,
    paddingHorizontal: 11,
    borderRadius: 14,
    backgroundColor: 'rgba(10,19,38,0.92)',
  },
  text: { color: '#F4F7FC', fontSize: 13 },
  speaker: { color: '#F5C542', fontWeight: '800' },
});
