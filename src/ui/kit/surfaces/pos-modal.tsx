import { Modal, type ModalProps } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { TouchRoot } from './touch-root';

export type PosModalProps = ModalProps;

/** A window of its own above the app. */
export function PosModal({ children, ...modal }: PosModalProps) {
  return (
    <Modal {...modal}>
      <SafeAreaProvider>
        <TouchRoot>{children}</TouchRoot>
      </SafeAreaProvider>
    </Modal>
  );
}
