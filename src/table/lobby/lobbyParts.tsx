/*
 * Supplies small lobby pieces that keep no state of their own: a button, a game's icon and a coin
 * picture. Sizes, colours and press handlers all come in through props.
 */
import type { ReactNode } from 'react';
import { Image, StyleSheet } from 'react-native';
import { COIN_IMAGE } from '../../ui/Coin';
import { MultiTouchButton } from '../../ui/MultiTouchButton';
import type { LobbyControls } from './lobbyControls';
import { LensIcon, MoonIcon, PencilIcon } from './lobbyIcons';
import { BORDER, type LobbyLook, round } from './lobbyLooks';

export interface LobbyPartProps {
  c: LobbyControls;
  look: LobbyLook;
}

interface RoundButtonProps {
  /**
   * Screen readers announce this, because `children` may be just an icon.
   */
  label: string;
  edge?: string;
  size?: number;
  onPress: () => void;
  children: ReactNode;
}

/** A round white button in the lobby's bars. */
export const RoundButton = ({ label, edge = BORDER, size = 36, onPress, children }: RoundButtonProps) => (
  <MultiTouchButton
    accessibilityRole="button"
    accessibilityLabel={label}
    hitSlop={8}
    onPress={onPress}
    style={({ pressed }) => [styles.round, round(size), { borderColor: edge }, pressed && styles.pressed]}
  >
    {children}
  </MultiTouchButton>
);

const VOICE_ICONS = { gece: MoonIcon, ciz: PencilIcon };

/** The icon of a voice game. */
export function VoiceGameIcon({ c, look, size = 11 }: LobbyPartProps & { size?: number }) {
  // The cast hides from the type checker that `c.game` may have no entry. The lookup then gives
  // undefined and `??` picks the lens: "gece" gets the moon, "ciz" the pencil, "casus" the lens.
  const Glyph = VOICE_ICONS[c.game as keyof typeof VOICE_ICONS] ?? LensIcon;
  return <Glyph size={size} color={look.main} />;
}

export const CoinPicture = ({ size }: { size: number }) => (
  <Image source={COIN_IMAGE} resizeMode="contain" style={{ width: size, height: size }} />
);

const styles = StyleSheet.create({
  round: { alignItems: 'center', justifyContent: 'center', borderWidth: 1, backgroundColor: '#FFFFFF' },
  pressed: { opacity: 0.6 },
});
