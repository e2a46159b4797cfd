import { StyleSheet } from 'react-native';
import { Row } from '../../ui/kit/layout/row';
import { StepBadge } from '../../ui/kit/surfaces/step-badge';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors } from '../../ui/kit/theme';

interface StepTitleProps {
  step: number;
  title: string;
  note?: string;
}

export const StepTitle = ({ step, title, note }: StepTitleProps) => (
  <Row center wrap>
    <StepBadge color={colors.primaryWash}>
      <PosText variant="caption" weight="bold" tone="primary">
        {step}
      </PosText>
    </StepBadge>
    <PosText accessibilityRole="header" weight="bold">
      {title}
    </PosText>
    {note ? (
      <PosText variant="caption" tone="muted" style={styles.note}>
        {note}
      </PosText>
    ) : null}
  </Row>
);

const styles = StyleSheet.create({ note: { flexShrink: 1 } });
