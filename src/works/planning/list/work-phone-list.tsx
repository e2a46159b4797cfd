import { StyleSheet } from 'react-native';
import { joined } from '../../../domain/joined';
import { PosPressable } from '../../../ui/kit/controls/pos-pressable';
import { Row } from '../../../ui/kit/layout/row';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors, spacing, stroke } from '../../../ui/kit/theme';
import { Pill } from '../../../ui/pages/pill';
import type { WorkRow } from './list-items';
import { WorkRows, type WorkRowsProps } from './work-rows';

export function WorkPhoneList(props: WorkRowsProps) {
  return (
    <WorkRows
      {...props}
      drawRow={(row) => (
        <PhoneRow row={row} titleLines={props.titleLines(row.title)} onPress={() => props.onOpenWork(row.key)} />
      )}
    />
  );
}

interface PhoneRowProps {
  row: WorkRow;
  titleLines: number;
  onPress: () => void;
}

function PhoneRow({ row, titleLines, onPress }: PhoneRowProps) {
  const { number, when, title, customer, isTask, address, staff, statusLabel, statusTone } = row;
  return (
    <PosPressable
      accessibilityRole="button"
      accessibilityLabel={`${number} ${title}, ${when}`}
      onPress={onPress}
      style={styles.row}
    >
      <Row center>
        <PosText variant="caption" weight="bold" numberOfLines={1} style={styles.when}>
          {joined(' · ', number, when)}
        </PosText>
        <Pill label={statusLabel} tone={statusTone} />
      </Row>
      <PosText weight="medium" numberOfLines={titleLines}>
        {title}
      </PosText>
      {[customer && isTask ? `${customer} · nessun cliente` : customer, address, staff].map(
        (text, index) =>
          text && (
            <PosText key={index} variant="caption" tone="muted" numberOfLines={1}>
              {text}
            </PosText>
          ),
      )}
    </PosPressable>
  );
}

const styles = StyleSheet.create({
  row: {
    flex: 1,
    justifyContent: 'center',
    paddingHorizontal: spacing.md,
    borderBottomWidth: stroke.thin,
    borderBottomColor: colors.hairlineSoft,
    backgroundColor: colors.surface,
  },
  when: { flex: 1, fontVariant: ['tabular-nums'] },
});
