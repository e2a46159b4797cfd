import { Modal, type ModalProps } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { TextScale } from '../text/text-scale';
import { TouchRoot } from './touch-root';

export type PosModalProps = ModalProps;

/** A window of its own above the app, with texts of the usual size whatever zone of the screen opened it. */
export function PosModal({ children, ...modal }: PosModalProps) {
  return (
    <Modal {...modal}>
      <SafeAreaProvider>
        <TouchRoot>
          <TextScale scale={1}>{children}</TextScale>
        </TouchRoot>
      </SafeAreaProvider>
    </Modal>
  );
}
