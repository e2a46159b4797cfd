import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import type { HubDeps } from '../../links/hub/hub-deps';
import { readFiscalPrinters } from '../../store/catalogue/readers/printers';
import type { CatalogFiscalPrinter } from '../../store/catalogue/records';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { Row } from '../../ui/kit/layout/row';
import { Stack } from '../../ui/kit/layout/stack';
import { PosText } from '../../ui/kit/text/pos-text';
import { DetailCard } from '../../ui/pages/detail/detail-card';
import { HubNotStarted } from '../hub-not-started';
import { StepTitle } from './step-title';

interface CloseCardProps {
  hub: HubDeps | null;
  reasonOf: (printer: CatalogFiscalPrinter) => string | null;
  outcome: string | null;
  onClose: (printer: CatalogFiscalPrinter) => void;
}

export function CloseCard({ hub, reasonOf, outcome, onClose }: CloseCardProps) {
  if (!hub) return <HubNotStarted />;
  const printers = hub.fiscalPrinters;
  if (printers.length === 0) {
    return (
      <DetailCard>
        <PosText>
          {readFiscalPrinters(hub.db, hub.locationId).length === 0
            ? 'In questa sede non c’è una stampante fiscale: si aggiunge da Dispositivi, sull’amministrazione.'
            : 'Questa cassa non guida una stampante fiscale: la chiusura si fa dalla cassa che la guida, o dall’amministrazione.'}
        </PosText>
      </DetailCard>
    );
  }
  const button = (printer: CatalogFiscalPrinter): ReactNode => (
    <PosButton
      label="Chiusura fiscale"
      leadingIcon="lock"
      disabledReason={reasonOf(printer)}
      onPress={() => onClose(printer)}
    />
  );
  return (
    <DetailCard>
      <Row center wrap gap="md">
        <Stack gap="xs" style={styles.head}>
          <StepTitle step={3} title="Chiudi la giornata" />
          <PosText variant="caption" tone="muted">
            La RT stampa il rapporto Z e invia i corrispettivi. Non si annulla.
          </PosText>
        </Stack>
        {printers.length === 1 && button(printers[0]!)}
      </Row>
      {printers.length > 1 &&
        printers.map((printer) => (
          <Row key={printer.id} center wrap gap="md">
            <PosText numberOfLines={1} style={styles.name}>
              {printer.name}
            </PosText>
            {button(printer)}
          </Row>
        ))}
      {outcome !== null && <PosText tone="muted">{outcome}</PosText>}
    </DetailCard>
  );
}

const styles = StyleSheet.create({
  head: { flexGrow: 1, flexShrink: 1, flexBasis: 240 },
  name: { flex: 1 },
});
