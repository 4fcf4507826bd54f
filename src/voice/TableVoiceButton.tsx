/*
 * Puts a round voice chat button on a game table and keeps a hold on that table's voice for as
 * long as the button is offered. The outer component decides whether there is anything to show,
 * and the inner one turns the shared voice state into a single word that picks the icon, label,
 * spinner, ring and badge. A tap joins or opens the settings sheet depending on that word, while a
 * long press opens the sheet in every state.
 */
import { useEffect, useState } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { useCallConfig } from '../core/callConfig';
import { ownPropertyOf } from '../core/lookup';
import { isServerTable } from '../core/store/currentGame';
import { GameIcon } from '../ui/GameIcon';
import { IconButton } from '../ui/IconButton';
import { T } from '../ui/tableTokens';
import { TableVoiceSheet } from './TableVoiceSheet';
import { myId, type TableVoiceState, useTableVoice } from './tableSession';
import { joinTableVoice } from './tableVoice';
import { holdTableVoice } from './tableVoiceHolds';

interface TableVoiceButtonProps {
  tableId: string;
  /** Diameter of the button. */
  size: number;
}

const TALK_GREEN = '#3DDC84';
const BADGE_SIZE = 16;

/** Returns a selector for the player's state in the voice chat of one table. */
const voiceStateAt = (tableId: string) => (voice: TableVoiceState) => {
  // This check comes first because the status, `busy` and `mode` describe whichever table the
  // voice chat belongs to. With the chat on at table A, the button of table B gets 'elsewhere' and
  // not A's 'listening'.
  if (voice.tableId !== tableId) return voice.status === 'off' ? 'out' : 'elsewhere';
  // `busy` outranks the checks below, so a chat that is already on also shows the spinner and
  // ignores taps during a change.
  if (voice.status === 'joining' || voice.busy) return 'waiting';
  if (voice.status === 'off') return 'out';
  return voice.mode === 'talk' ? 'talking' : 'listening';
};

/** Joins a table's voice chat and opens its settings. Renders nothing if the table offers no voice chat. */
export function TableVoiceButton({ tableId, size }: TableVoiceButtonProps) {
  const ready = useCallConfig((config) => config.table.ready);
  const isOffered = ready && isServerTable(tableId);
  // The effect returns what `holdTableVoice` returns, so React runs that as the cleanup when the
  // table changes, the offer ends or the button unmounts.
  useEffect(() => (isOffered ? holdTableVoice(tableId) : undefined), [isOffered, tableId]);
  // The key remounts the control for another table, so a sheet left open for the old one doesn't
  // carry over.
  return isOffered ? <Control key={tableId} tableId={tableId} size={size} /> : null;
}

/**
 * `other` covers 'out', 'waiting' and 'elsewhere'.
 */
const LABELS = {
  listening: 'Masadakileri dinliyorsun. Konuşmak için dokun',
  talking: 'Sesli sohbet ayarları',
  other: 'Masada sesli sohbete katıl',
};

function Control({ tableId, size }: TableVoiceButtonProps) {
  const state = useTableVoice(voiceStateAt(tableId));
  const micOn = useTableVoice((voice) => voice.micOn);
  const isSpeaking = useTableVoice((voice) => Boolean(ownPropertyOf(voice.speaking, myId())));
  const [isOpen, setIsOpen] = useState(false);

  const talking = state === 'talking';
  const listening = state === 'listening';
  // A listener's tap joins again in order to talk. In 'waiting' and 'elsewhere', a tap does
  // nothing.
  const handlePress = () => {
    if (talking) setIsOpen(true);
    else if (listening || state === 'out') void joinTableVoice(tableId);
  };
  // The 6 extra points match the ring's offset of -3 on each side: a button of 44 gets a ring of
  // 50, centred on it. Change both together.
  const ringSize = size + 6;
  return (
    <View style={{ width: size, height: size }}>
      <IconButton
        size={size}
        icon={talking && micOn ? 'mic' : 'micOff'}
        off={!talking && state !== 'waiting'}
        label={LABELS[talking ? 'talking' : listening ? 'listening' : 'other']}
        onPress={handlePress}
        onLongPress={() => setIsOpen(true)}
      >
        {state === 'waiting' ? <ActivityIndicator size="small" color={T.gold} /> : null}
      </IconButton>
      {talking ? (
        <View
          style={[
            styles.ring,
            isSpeaking && styles.heard,
            { width: ringSize, height: ringSize, borderRadius: ringSize / 2 },
          ]}
        />
      ) : null}
      {listening ? (
        <View accessible accessibilityLabel="Masayı dinliyorsun" style={styles.badge}>
          <GameIcon name="sound" size={10} color={T.navyDeep} strokeWidth={2.4} />
        </View>
      ) : null}
      {isOpen ? <TableVoiceSheet tableId={tableId} onClose={() => setIsOpen(false)} /> : null}
    </View>
  );
}

/**
 * The ring and the badge lie over the button, so they let touches through to it. `heard` comes
 * after `ring` in the style array and thereby replaces its thinner, paler border.
 */
const styles = StyleSheet.create({
  ring: {
    position: 'absolute',
    top: -3,
    left: -3,
    borderWidth: 1.5,
    borderColor: 'rgba(61, 220, 132, 0.45)',
    pointerEvents: 'none',
  },
  heard: { borderWidth: 2.5, borderColor: TALK_GREEN },
  badge: {
    position: 'absolute',
    right: -3,
    bottom: -3,
    width: BADGE_SIZE,
    height: BADGE_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: BADGE_SIZE / 2,
    backgroundColor: TALK_GREEN,
    pointerEvents: 'none',
  },
});
