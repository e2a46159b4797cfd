import { useEffect, useLayoutEffect, useState } from 'react';
import { Modal, StyleSheet, View, type ModalProps } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { useDoubleTapShield } from '../double-tap-shield';
import { TextScale } from '../text/text-scale';
import { noteClosedWindow } from './closed-windows';
import { returnFocus } from './return-focus';
import { TouchRoot } from './touch-root';
import { useWindowTurn } from './windows-wait';

type PosModalProps = ModalProps & { visible: boolean };

/** A window of its own above the app, with texts of the usual size whatever zone of the screen opened it. */
export function PosModal({ children, ...modal }: PosModalProps) {
  const visible = useWindowTurn(modal.visible);
  const shield = useDoubleTapShield(visible ? 'window' : null, null);
  useLayoutEffect(() => (visible ? noteClosedWindow : undefined), [visible]);
  // A page has a dozen windows, and in a browser each one costs time before it is ever shown.
  const [openings, setOpenings] = useState({ count: 0, visible: false });
  if (visible !== openings.visible) setOpenings({ count: openings.count + (visible ? 1 : 0), visible });
  if (openings.count === 0) return null;
  return (
    <Modal
      // In a browser a window that comes back would come up beneath those that were opened meanwhile.
      key={openings.count}
      {...modal}
      visible={visible}
      // In a browser a window that still fades away takes the keyboard from the one that came after it, in mid-word.
      animationType={visible ? modal.animationType : 'none'}
    >
      <SafeAreaProvider>
        <TouchRoot>
          <View style={[styles.fill, shield]}>
            <TextScale scale={1}>{children}</TextScale>
          </View>
        </TouchRoot>
      </SafeAreaProvider>
      <FocusGoesBack />
    </Modal>
  );
}

function FocusGoesBack() {
  useEffect(() => () => returnFocus(), []);
  return null;
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
