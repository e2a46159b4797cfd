import { StyleSheet, View } from 'react-native';
import { handheldLabel } from '../../accounts/bar/device-mode';
import { houseDay } from '../../domain/time/house-zone';
import { dayHeading } from '../../domain/works/labels/day-labels';
import { houseNow } from '../../store/server-clock';
import type { TillIdentity } from '../../store/session/till-identity';
import { BrandMark } from '../../ui/kit/surfaces/brand-mark';
import { Panel } from '../../ui/kit/surfaces/panel';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, spacing, stroke } from '../../ui/kit/theme';
import type { HomeSize } from './home-size';

/** Which till this is, where and for whom. */
export function TillCard({ till, size }: { till: TillIdentity; size: HomeSize }) {
  return (
    <Panel style={styles.card}>
      <BrandMark size={size.mark} />
      <PosText variant="display" weight="bold" style={[styles.centred, size.name]}>
        {till.handheld ? handheldLabel(till.terminalName) : till.terminalName}
      </PosText>
      <PosText tone="muted" style={styles.centred}>
        {till.locationName}
      </PosText>
      {till.businessName ? (
        <PosText variant="caption" tone="muted" style={styles.centred}>
          {till.businessName}
        </PosText>
      ) : null}
      <View style={styles.divider} />
      <PosText style={styles.centred}>{today()}</PosText>
      {till.operatorName ? (
        <PosText variant="caption" style={styles.centred}>
          {till.operatorName}
        </PosText>
      ) : null}
    </Panel>
  );
}

/** "Giovedì 17 dicembre 2026". `Intl` would hold up the first page for its Italian. */
function today(): string {
  const day = houseDay(houseNow());
  const text = dayHeading(day);
  return `${text[0]!.toUpperCase()}${text.slice(1)} ${day.slice(0, 4)}`;
}

const styles = StyleSheet.create({
  card: { alignItems: 'center', gap: spacing.xs },
  centred: { textAlign: 'center' },
  divider: {
    alignSelf: 'stretch',
    height: stroke.thin,
    marginVertical: spacing.sm,
    backgroundColor: colors.hairline,
  },
});
