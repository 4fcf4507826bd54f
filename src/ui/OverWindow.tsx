import type { ReactNode } from 'react';
import { Modal, type ModalProps } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { useKeepsBusy } from './busy';
import { DeafPlace } from './SecondTap';
import { Shield } from './Shield';
import { useBackButton } from './useBackButton';
import { useScreenFocus } from './useScreenFocus';

interface OverWindowProps extends Pick<ModalProps, 'animationType' | 'transparent' | 'onShow'> {
  /** A window that exists only while it is open needs no word. */
  visible?: boolean;
  /** What the back button does. */
  onBack: () => void;
  children: ReactNode;
}

/**
 * A window over the whole app, under the phone's bars too. It shows only while the screen around it is in front, since a
 * match may begin over that at any time; outside any screen it shows always. Without an `animationType` its content plays
 * its own way in and out. Whoever was tapping when it opened presses nothing in it.
 */
export function OverWindow({ visible = true, onBack, animationType = 'none', children, ...props }: OverWindowProps) {
  const isOpen = useScreenFocus(true) && visible;
  // A phone's window hears of the button by itself, a browser's doesn't.
  useBackButton(visible, onBack);
  useKeepsBusy(isOpen);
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
      {/* On a phone, gestures know nothing of a window that has none of its own. */}
      <GestureHandlerRootView>
        {children}
        <Shield />
        <DeafPlace />
      </GestureHandlerRootView>
    </Modal>
  );
}
