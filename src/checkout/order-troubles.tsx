import { ScrollView, StyleSheet } from 'react-native';
import { troubleText } from '../domain/troubles/trouble';
import { useTroubles } from '../links/troubles/use-troubles';
import { MIN_TARGET_DP } from '../ui/kit/sizes';
import { Cued } from '../ui/kit/surfaces/cued-scroll';
import { PosText } from '../ui/kit/text/pos-text';
import { colors, radius, spacing } from '../ui/kit/theme';
import { useTill } from '../ui/navigation/till';
import { troublesOfOrder } from './troubles-of-order';

/** What whoever opens the order has to know before they go on with it. */
export function OrderTroubles({ orderId }: { orderId: string }) {
  const { db } = useTill();
  const troubles = troublesOfOrder(db, useTroubles('known'), orderId);
  if (troubles.length === 0) return null;
  return (
    <Cued style={styles.box}>
      {(heard) => (
        <ScrollView {...heard} contentContainerStyle={styles.troubles}>
          {troubles.map((trouble) => (
            <PosText key={trouble.id} variant="caption" tone="danger" accessibilityRole="alert">
              {troubleText(trouble)}
            </PosText>
          ))}
        </ScrollView>
      )}
    </Cued>
  );
}

const styles = StyleSheet.create({
  // On a phone the dishes need their room, too.
  box: {
    flexShrink: 1,
    maxHeight: 2 * MIN_TARGET_DP,
    margin: spacing.sm,
    borderRadius: radius.sm,
    backgroundColor: colors.dangerSoft,
  },
  troubles: { gap: spacing.xs, padding: spacing.sm },
});
