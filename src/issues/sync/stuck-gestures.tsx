import { StyleSheet, View } from 'react-native';
import { readTables } from '../../store/catalogue/readers/places';
import type { LocalDb } from '../../store/local-db';
import { readOpenOrders } from '../../store/orders/work-order';
import { hasPermission } from '../../store/permissions/active-permissions';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { useDoubleTapShield } from '../../ui/kit/double-tap-shield';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, radius, spacing } from '../../ui/kit/theme';
import { discardQuestion } from './discard-question';
import { flaggedText } from './flagged-text';
import type { SyncDesk, SyncDeskState } from './sync-desk';

/** More than these would push everything else out of the dialog; the next ones come up as they are settled. */
const SHOWN_GESTURES = 3;

interface StuckGesturesProps {
  desk: SyncDesk;
  db: LocalDb;
  locationId: string;
  shown: SyncDeskState;
}

/** What the cloud refused for good: a person says whether to try again or to give up. */
export function StuckGestures({ desk, db, locationId, shown: { stuck, status, discarding } }: StuckGesturesProps) {
  const first = stuck.slice(0, SHOWN_GESTURES);
  // A decision brings the next gesture up under the finger.
  const shield = useDoubleTapShield(first.map(({ id }) => id).join());
  const canWrite = hasPermission(db, locationId, 'order.write');
  const openOrders = readOpenOrders(db, locationId);
  const tables = readTables(db, locationId);
  const ofFieldWork = status.flagged - stuck.length;
  const question = discarding && discardQuestion(discarding.scope);
  return (
    <>
      {first.length > 0 && (
        <View style={[styles.gestures, shield]}>
          {first.map((command) => (
            <View key={command.id} style={styles.gesture}>
              <PosText>{flaggedText(command, openOrders, tables)}</PosText>
              {canWrite && (
                <View style={styles.answers}>
                  <PosButton label="Ritenta" color="neutral" variant="outlined" onPress={() => desk.retry(command)} />
                  <PosButton label="Scarta" color="error" onPress={() => desk.askToDiscard(command)} />
                </View>
              )}
            </View>
          ))}
        </View>
      )}
      {stuck.length > SHOWN_GESTURES && (
        <PosText variant="caption">{othersText(stuck.length - SHOWN_GESTURES)}</PosText>
      )}
      {ofFieldWork > 0 && (
        <PosText variant="caption" tone="muted">
          {fieldWorkText(ofFieldWork)}
        </PosText>
      )}
      {stuck.length > 0 && (
        <PosText variant="caption" tone="muted">
          Questi ordini non sincronizzano più finché qualcuno non interviene.
        </PosText>
      )}
      <PosDialog
        visible={discarding !== null}
        title={question?.title ?? ''}
        text={discarding && `${flaggedText(discarding.command, openOrders, tables)} ${question?.consequence}`}
        icon={{ name: 'trash-2', tone: 'danger' }}
        onDismiss={desk.keep}
        actions={<PosButton label="Scarta" color="error" onPress={desk.discard} />}
        cancel={<PosButton label="Annulla" color="neutral" variant="outlined" onPress={desk.keep} />}
      />
    </>
  );
}

const othersText = (count: number): string =>
  count === 1 ? 'e un altro gesto fermo.' : `e altri ${count} gesti fermi.`;

const fieldWorkText = (count: number): string =>
  `${count === 1 ? '1 gesto degli interventi fermo: lo' : `${count} gesti degli interventi fermi: li`} trovi nella pillola degli avvisi e nel dettaglio dell’intervento.`;

const styles = StyleSheet.create({
  gestures: { gap: spacing.sm },
  gesture: { gap: spacing.sm, padding: spacing.md, borderRadius: radius.sm, backgroundColor: colors.surfaceSoft },
  answers: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm },
});
