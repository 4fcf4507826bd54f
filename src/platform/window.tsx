import type { ReactNode } from 'react';
import { Modal } from 'react-native';

interface OverWindowProps {
  visible: boolean;
  onBack: () => void;
  children: ReactNode;
}

/** A see-through window over the whole app, upright or on its side, with a back button of its own. */
export function OverWindow({ visible, onBack, children }: OverWindowProps) {
  return (
    <Modal
      visible={visible}
      transparent
      statusBarTranslucent
      navigationBarTranslucent
      supportedOrientations={['portrait', 'landscape']}
      onRequestClose={onBack}
    >
      {children}
    </Modal>
  );
}
