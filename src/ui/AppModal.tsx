import type { ReactNode } from 'react';
import { Modal, type ModalProps } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { DoubleTapBlocker, EARLY_TAP_MS } from './doubleTap';
import { useCountAsOverlay } from './overlays';
import { useIsScreenFocused } from './screenFocus';
import { TapShield } from './TapShield';
import { useBackButton } from './useBackButton';

interface AppModalProps extends Pick<ModalProps, 'animationType' | 'transparent' | 'onShow'> {
  /** Omit it for a window that is mounted only while it is open. */
  visible?: boolean;
  /**
   * Set this for a window that interrupts the player, such as an incoming call. It then ignores quick taps for longer,
   * because they may still be meant for the screen below.
   */
  isUnexpected?: boolean;
  /** Identifies what the window shows. When this changes, the window ignores quick taps as if it had just opened. */
  contentId?: number;
  /** Called when the player presses the back button. */
  onBack: () => void;
  children: ReactNode;
}

/**
 * A window above the whole app, which also extends behind the system bars. If the window belongs to a screen, it is
 * hidden while that screen isn't focused. Otherwise, it would cover a match that opens above the screen. If the player
 * is tapping quickly while the window opens, the window ignores these taps at first. Omit `animationType` if the
 * content animates itself.
 */
export function AppModal({
  visible = true,
  isUnexpected,
  contentId,
  onBack,
  animationType = 'none',
  children,
  ...props
}: AppModalProps) {
  const isOpen = useIsScreenFocused(true) && visible;
  // For browsers. On Android, the window itself receives the back button and calls `onRequestClose`.
  useBackButton(visible, onBack);
  useCountAsOverlay(isOpen);
  return (
    <Modal
      transparent
      statusBarTranslucent
      navigationBarTranslucent
      supportedOrientations={['portrait', 'landscape']}
      animationType={animationType}
      {...props}
      visible={isOpen}
      onRequestClose={onBack}
    >
      {/* On Android, gestures don't work in a window without a root view of its own. */}
      <GestureHandlerRootView>
        {children}
        <TapShield key={contentId} pauseMs={isUnexpected ? EARLY_TAP_MS : undefined} />
        <DoubleTapBlocker />
      </GestureHandlerRootView>
    </Modal>
  );
}
