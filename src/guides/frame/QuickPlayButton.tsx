/*
 * Starts a quick game from a guide and draws the button for it. The button keeps no state of its
 * own: its caller passes in `playable`, `busy` and `onPlay`, which have the same shapes as the
 * results of the two hooks. A press reaches `onPlay`, and `play` then locks itself until
 * `quickPlayGame` settles. A game that isn't playable gets a grey, locked form instead.
 */
import { type ReactNode, useRef, useState } from 'react';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { type GameKey, gameStateOf } from '../../core/catalog';
import { useAppStore } from '../../core/store';
import { StageButton } from '../../home/StageButton';
import { quickPlayGame } from '../../table/joining/quickPlay';
import { FitText } from '../../ui/FitText';
import { Grad } from '../../ui/stageKit';
import { colors } from '../../ui/theme';
import { LockIcon } from './icons';

/** Returns a function `play` that runs `quickPlayGame`. While `busy`, further calls do nothing. */
export function useQuickPlay(game: GameKey) {
  const [busy, setBusy] = useState(false);
  // `busy` keeps its old value until the next render, so two quick taps could both see false. The
  // ref changes at once, and the second tap returns early.
  const isRunning = useRef(false);
  const play = async () => {
    if (isRunning.current) return;
    isRunning.current = true;
    setBusy(true);
    try {
      // `finally` releases both locks on success and on failure, so a failed attempt can be
      // repeated.
      await quickPlayGame(game);
    } finally {
      isRunning.current = false;
      setBusy(false);
    }
  };
  return { busy, play: () => void play() };
}

/**
 * Only the state `on` counts as playable. Any other state gives false.
 */
export const useIsGamePlayable = (game: GameKey): boolean =>
  useAppStore(({ appSettings }) => gameStateOf(appSettings, game) === 'on');

interface QuickPlayButtonProps {
  /** The game's name. */
  name: string;
  playable: boolean;
  busy: boolean;
  onPlay: () => void;
  /**
   * Replaces the accessibility label only. The visible text stays the same.
   */
  label?: string;
  before?: ReactNode;
  after?: ReactNode;
  style: StyleProp<ViewStyle>;
}

const FIRE = [colors.primary, '#F2874A'];
const SHINE = ['rgba(255, 255, 255, 0.28)', 'rgba(255, 255, 255, 0.06)'];

export function QuickPlayButton({ name, playable, busy, onPlay, label, before, after, style }: QuickPlayButtonProps) {
  // This form has no press handler, so `onPlay`, `busy`, `label`, `before` and `after` have no
  // effect here.
  if (!playable) {
    return (
      <View
        accessible
        accessibilityRole="button"
        accessibilityLabel={`${name} çok yakında`}
        aria-disabled
        style={[styles.control, styles.later, style]}
      >
        <LockIcon size={18} color="#64748B" />
        <Text style={[styles.text, styles.laterText]}>Çok yakında</Text>
      </View>
    );
  }
  return (
    <StageButton
      accessibilityLabel={label ?? `${name} hemen oyna`}
      aria-busy={busy}
      aria-disabled={busy}
      disabled={busy}
      heldScale={1}
      onPress={onPlay}
      style={[styles.control, styles.fire, busy && styles.busy, style]}
    >
      <Grad colors={FIRE} deg={99} style={StyleSheet.absoluteFill} />
      <Grad colors={SHINE} style={styles.shine} />
      {/* Without the wrappers, a browser draws the icons below the gradient. */}
      <View>{before}</View>
      <FitText style={styles.text}>Hemen Oyna</FitText>
      <View>{after}</View>
    </StageButton>
  );
}

const styles = StyleSheet.create({
  control: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    overflow: 'hidden',
  },
  fire: { boxShadow: '0 8px 18px rgba(232, 93, 76, 0.32)' },
  busy: { opacity: 0.85 },
  shine: { position: 'absolute', left: 0, right: 0, top: 0, height: '50%' },
  text: { flexShrink: 1, color: '#FFFFFF', fontSize: 17, fontWeight: '900' },
  later: { backgroundColor: '#E2E8F0' },
  laterText: { color: '#64748B' },
});
