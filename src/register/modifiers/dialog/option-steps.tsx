import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import type { IconName } from '../../../ui/kit/text/icon-glyphs';
import { PosText } from '../../../ui/kit/text/pos-text';

interface StepButtonProps {
  label: string;
  icon: IconName;
  disabledReason?: string;
  onPress(): void;
}

export function StepButton({ icon, ...button }: StepButtonProps) {
  return <PosButton {...button} icon={icon} variant="text" color={icon === 'trash-2' ? 'error' : 'neutral'} />;
}

export function StepCount({ children }: { children: ReactNode }) {
  return (
    <PosText weight="bold" style={styles.count}>
      {children}
    </PosText>
  );
}

const styles = StyleSheet.create({
  count: { minWidth: 20, textAlign: 'center', fontVariant: ['tabular-nums'] },
});
