import { StyleSheet, View } from 'react-native';
import { timeRangeLabel } from '../../../domain/works/labels/time-labels';
import { addressLine, workTitle } from '../../../domain/works/labels/work-labels';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { PosPressable } from '../../../ui/kit/controls/pos-pressable';
import { STEP_BADGE_DP } from '../../../ui/kit/sizes';
import { StepBadge } from '../../../ui/kit/surfaces/step-badge';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors, shape, spacing, stroke } from '../../../ui/kit/theme';
import type { TodayStop } from '../../data/today/today-view';
import { mapStopOf } from './map-stops';
import { openNavigation } from './open-navigation';

interface StopCardProps {
  stop: TodayStop;
  customer: string | undefined;
  timeZone: string;
  onPress: () => void;
}

export function StopCard({ stop, customer, timeZone, onPress }: StopCardProps) {
  const { work, position, next } = stop;
  const title = workTitle(work);
  const address = addressLine(work.address);
  return (
    <View style={[styles.card, next && styles.next]}>
      <PosPressable
        accessibilityRole="button"
        accessibilityLabel={`${position}. ${title}`}
        onPress={onPress}
        style={styles.press}
      >
        <StepBadge color={colors.ink}>
          <PosText weight="bold" tone="onAccent">
            {position}
          </PosText>
        </StepBadge>
        <View style={styles.texts}>
          <PosText variant="caption" tone="muted" numberOfLines={1}>
            {timeRangeLabel(work.plannedStartAt, work.plannedEndAt, timeZone)}
          </PosText>
          <PosText weight="medium" numberOfLines={2}>
            {title}
          </PosText>
          {[customer, address].map(
            (text, index) =>
              text && (
                <PosText key={index} variant="caption" tone="muted" numberOfLines={1}>
                  {text}
                </PosText>
              ),
          )}
        </View>
      </PosPressable>
      {next && address && (
        <PosButton
          label="Naviga"
          leadingIcon="navigation"
          color="neutral"
          variant="outlined"
          onPress={() => openNavigation(mapStopOf(stop))}
          style={styles.navigate}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  card: { borderWidth: stroke.thin, borderColor: colors.border, borderRadius: shape.card, overflow: 'hidden' },
  next: { borderWidth: stroke.thick, borderColor: colors.ink },
  press: { flexDirection: 'row', gap: spacing.md, padding: spacing.md },
  texts: { flex: 1 },
  navigate: { alignSelf: 'flex-start', marginLeft: STEP_BADGE_DP + 2 * spacing.md, marginBottom: spacing.md },
});
