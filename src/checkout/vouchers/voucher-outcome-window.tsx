import { StyleSheet, View } from 'react-native';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { Panel } from '../../ui/kit/surfaces/panel';
import { PosModal } from '../../ui/kit/surfaces/pos-modal';
import { PosVeil } from '../../ui/kit/surfaces/pos-veil';
import { PosIcon } from '../../ui/kit/text/pos-icon';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, fontSize, line, radius, spacing } from '../../ui/kit/theme';
import { wayOut } from '../dialog/stage';
import type { VoucherNotice } from './meal-voucher-notice';

export interface VoucherOutcomeWindowProps {
  visible: boolean;
  isValid: boolean;
  notice: VoucherNotice;
  onClose(): void;
  onHidden?(): void;
  onUndo?(): void;
}

const LOOKS = {
  valid: { icon: 'check', tone: 'success', wash: colors.successSoft },
  refused: { icon: 'x', tone: 'danger', wash: colors.dangerSoft },
} as const;

/** Says from afar whether a voucher is good: the guest is waiting on the other side. */
export function VoucherOutcomeWindow({ visible, isValid, notice, ...does }: VoucherOutcomeWindowProps) {
  const { icon, tone, wash } = LOOKS[isValid ? 'valid' : 'refused'];
  const { onClose, onHidden, onUndo } = does;
  return (
    <PosModal
      visible={visible}
      accessibilityLabel={notice.title}
      animationType="fade"
      transparent
      statusBarTranslucent
      navigationBarTranslucent
      onRequestClose={onClose}
      onDismiss={onHidden}
    >
      <PosVeil style={styles.scrim}>
        <Panel style={styles.panel}>
          <View style={[styles.sign, { backgroundColor: wash }]}>
            <PosIcon name={icon} tone={tone} size="hero" />
          </View>
          <PosText weight="bold" accessibilityRole="header" style={styles.title}>
            {notice.title}
          </PosText>
          <PosText style={styles.centred}>{notice.detail}</PosText>
          {onUndo && (
            <View style={styles.undo}>
              <PosText tone="muted">È stato scansionato per errore?</PosText>
              <PosButton label="Annulla l’uso" variant="text" onPress={onUndo} />
            </View>
          )}
          {wayOut('Chiudi', onClose)}
        </Panel>
      </PosVeil>
    </PosModal>
  );
}

const SIGN_DP = 96;

const styles = StyleSheet.create({
  scrim: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    padding: spacing.lg,
    backgroundColor: colors.scrim,
  },
  panel: { width: '100%', maxWidth: 480, gap: spacing.md },
  sign: {
    alignSelf: 'center',
    width: SIGN_DP,
    height: SIGN_DP,
    borderRadius: radius.full,
    alignItems: 'center',
    justifyContent: 'center',
  },
  title: { fontSize: fontSize.heading, lineHeight: line(fontSize.heading), textAlign: 'center' },
  centred: { textAlign: 'center' },
  undo: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', justifyContent: 'center' },
});
