import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import { useDoubleTapShield } from '../../../ui/kit/double-tap-shield';
import { spacing } from '../../../ui/kit/theme';
import type { SubmitVariant } from '../../kitchen-send/submit-slot';
import type { RegisterViewProps } from '../../screen/register-view-props';
import { SubmitPiece, TotalPiece } from '../pieces';
import { SIDE_BUTTON_DP } from '../side-columns';

interface TotalRowProps {
  view: RegisterViewProps;
  /** Whether the button that sends the order stands here. */
  sends: boolean;
  /** Whether what is typed can be confirmed nowhere else. */
  confirms: boolean;
  style?: StyleProp<ViewStyle>;
}

/** The total, with the button that has no other place. */
export function TotalRow({ view, sends, confirms, style }: TotalRowProps) {
  const whileTyping = confirms && view.keypadMode !== null ? 'confirm' : null;
  const submit: SubmitVariant | null = sends ? 'send_confirm' : whileTyping;
  // The total comes back under the finger that confirms.
  const shield = useDoubleTapShield(submit);
  return (
    <View style={[styles.row, style]}>
      <TotalPiece view={view} style={[styles.fill, shield]} />
      {submit && <SubmitPiece view={view} variant={submit} style={styles.submit} />}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: spacing.sm },
  fill: { flex: 1 },
  submit: { width: SIDE_BUTTON_DP },
});
