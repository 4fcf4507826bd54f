import { useEffect, useMemo, useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { isLocalMessage } from '../../core/localMessages';
import { briefName, SEAT_NAME_MAX } from './seatNames';
import type { ChatLineData } from './tableChat';

const SHOWN_MS = 6000;
const MAX_SHOWN = 2;

/**
 * Returns the latest messages at the table. Each one disappears after `shownMs` milliseconds. `loaded` is true once the
 * service has responded. The messages in its first response count as old and aren't shown.
 */
export function useRecentTableMessages(
  lines: readonly ChatLineData[],
  loaded: boolean,
  { most = MAX_SHOWN, shownMs = SHOWN_MS } = {},
): readonly ChatLineData[] {
  const seenIds = useRef(new Set<string>());
  /**
   * Whether to show a message that is new in `lines`. The service's first response contains old messages, so until it
   * has been handled, only messages from this phone are shown. In the later rounds of 101 and Okey, the chat has
   * already loaded when the ticker mounts, so none of the messages that are there at first are shown.
   */
  const isNew = useRef<(line: ChatLineData) => boolean>(loaded ? () => false : isLocalMessage);
  const [shown, setShown] = useState<readonly { line: ChatLineData; at: number }[]>([]);

  useEffect(() => {
    const knownIds = seenIds.current;
    // Skip the service's copies of the player's own messages. Those sent from this phone have already been shown.
    const newMessages = lines.filter((line) => !knownIds.has(line.id) && !line.mine && isNew.current(line));
    for (const { id } of lines) knownIds.add(id);
    isNew.current = loaded ? () => true : isLocalMessage;
    if (newMessages.length === 0) return;
    const at = performance.now();
    setShown((before) => [...before, ...newMessages.map((line) => ({ line, at }))].slice(-most));
  }, [lines, loaded, most]);

  useEffect(() => {
    if (shown.length === 0) return;
    const timer = setTimeout(
      () => setShown((before) => before.filter(({ at }) => performance.now() - at <= shownMs)),
      shown[0].at + shownMs + 20 - performance.now(),
    );
    return () => clearTimeout(timer);
  }, [shown, shownMs]);

  return useMemo(() => shown.slice(-most).map(({ line }) => line), [shown, most]);
}

interface ChatTickerProps {
  messages: readonly ChatLineData[];
  /**
   * Position over the table. Undefined in landscape, where the ticker is in the bar because the table has no space for
   * it.
   */
  over?: { top: number; left: number };
}

export function ChatTicker({ messages, over }: ChatTickerProps) {
  if (messages.length === 0) return null;
  return (
    <View style={[styles.ticker, over ? [styles.over, over] : styles.inBar]}>
      {messages.map(({ id, text, isNotice }) => {
        const nameLength = isNotice ? 0 : Math.max(0, text.indexOf(': '));
        return (
          <Text
            key={id}
            allowFontScaling={over !== undefined}
            // Give a notice two lines even if another message is shown too. It names the new player near its end, where
            // a single line could cut the name off. The bar has no space for the extra line.
            numberOfLines={messages.length > 1 && !(isNotice && over) ? 1 : 2}
            style={styles.text}
          >
            <Text style={styles.speaker}>{briefName(text.slice(0, nameLength), SEAT_NAME_MAX)}</Text>
            {text.slice(nameLength)}
          </Text>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  ticker: {
    paddingVertical: 2,
    paddingHorizontal: 11,
    borderRadius: 14,
    backgroundColor: 'rgba(10,19,38,0.92)',
    pointerEvents: 'none',
  },
  over: { position: 'absolute', zIndex: 50, elevation: 15, maxWidth: 320 },
  inBar: { maxWidth: '45%', flexShrink: 1 },
  text: { color: '#F4F7FC', fontSize: 13, lineHeight: 16 },
  speaker: { color: '#F5C542', fontWeight: '800' },
});
