import { StyleSheet, type ViewStyle } from 'react-native';
import { hubControlReason } from '../../print/texts/off-reasons';
import { checkDocument } from '../../print/unsettled/document-in-doubt';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { useMovedRowsShield } from '../../ui/kit/double-tap-shield';
import { Row } from '../../ui/kit/layout/row';
import { Stack } from '../../ui/kit/layout/stack';
import { Panel } from '../../ui/kit/surfaces/panel';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, spacing } from '../../ui/kit/theme';
import { DetailCard } from '../../ui/pages/detail/detail-card';
import { withoutWarning } from '../alerts/hub-alert-texts';
import type { HubAlert } from '../alerts/hub-alerts';
import { Dot } from '../printers/printer-head';
import { askAboutPrintersAgain } from '../prompts/new-certificate-prompt';
import { nowAlerts } from './now-alerts';
import { QueueCard, type QueueCardProps } from './queue-card';

/** What needs somebody now, and the queue. */
export function TabNow(queue: QueueCardProps) {
  const { hub } = queue;
  const alerts = nowAlerts(hub);
  const shieldOf = useMovedRowsShield(alerts.map(keyOf));
  const checkReason = hubControlReason(hub.db, hub.locationId);
  return (
    <>
      {alerts.length === 0 ? (
        <Panel>
          <PosText tone="muted">Stampanti e documenti: tutto in ordine.</PosText>
        </Panel>
      ) : (
        <DetailCard title="Avvisi">
          {alerts.map((alert) => (
            <AlertRow
              key={keyOf(alert)}
              alert={alert}
              shield={shieldOf(keyOf(alert))}
              checkReason={checkReason}
              onCheck={() => checkDocument(hub.ledger, alert.entryId)}
            />
          ))}
        </DetailCard>
      )}
      <QueueCard {...queue} />
    </>
  );
}

const keyOf = ({ kind, entryId }: HubAlert) => `${kind} ${entryId}`;

interface AlertRowProps {
  alert: HubAlert;
  shield: ViewStyle | undefined;
  checkReason: string | null;
  onCheck: () => void;
}

function AlertRow({ alert: { kind, tone, text }, shield, checkReason, onCheck }: AlertRowProps) {
  return (
    <Row style={[styles.row, shield]}>
      <Dot color={tone === 'danger' ? colors.danger : colors.warningStrong} />
      <Stack gap="xs" style={styles.texts}>
        <PosText tone={tone} weight="medium">
          {withoutWarning(text)}
        </PosText>
        {kind === 'rt_unconfirmed' && (
          <PosButton
            label="Controlla"
            variant="outlined"
            color="neutral"
            onPress={askAboutPrintersAgain}
            style={styles.check}
          />
        )}
        {kind === 'needs_check' && (
          <>
            <PosText variant="caption" tone="muted">
              Non si sa se è uscito. Guarda la stampante: è uscito?
            </PosText>
            <PosButton
              label="Controlla"
              variant="outlined"
              color="neutral"
              disabledReason={checkReason}
              onPress={onCheck}
              style={styles.check}
            />
          </>
        )}
      </Stack>
    </Row>
  );
}

const styles = StyleSheet.create({
  row: { paddingVertical: spacing.xs },
  texts: { flex: 1 },
  check: { alignSelf: 'flex-start' },
});
