import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import type { HubCommand } from '../../links/hub/commands/hub-command';
import type { HubDeps } from '../../links/hub/hub-deps';
import { COMMAND_IN_PROGRESS_TEXT } from '../../print/texts/off-reasons';
import type { CatalogFiscalPrinter } from '../../store/catalogue/records';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { Row } from '../../ui/kit/layout/row';
import { Panel } from '../../ui/kit/surfaces/panel';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, spacing, stroke } from '../../ui/kit/theme';
import { rtFacts, ticketPrinterFacts, type PrinterFacts } from './printer-facts';
import { PrinterHead } from './printer-head';
import { fiscalReportReason, rtCommandReason } from './rt-command-reason';

/** What somebody still has to say yes to. The title heads the result, too. */
export interface CommandRequest {
  title: string;
  body: string;
  command: HubCommand;
}

export type AskPrinter = (printerId: string, name: string) => void;

interface RtActions {
  canCloseFiscalDay: boolean;
  onRun: (command: HubCommand, title: string) => void;
  onConfirm: (request: CommandRequest) => void;
  onReadInfo: AskPrinter;
}

interface PrinterCardsProps {
  hub: HubDeps;
  busy: boolean;
  onProbe: AskPrinter;
  /** Without them the printers can only be tried. */
  actions?: RtActions;
  /** A plain list, for a place that has a frame already. */
  flat?: boolean;
}

/** The printers that this till drives, and how each was when the till last heard of it. */
export function PrinterCards({ hub, busy, onProbe, actions, flat = false }: PrinterCardsProps) {
  const cards = [
    ...hub.fiscalPrinters
      .filter(({ enabled }) => enabled)
      .map((printer) => (
        <Card key={printer.id} flat={flat} facts={rtFacts(hub, printer)}>
          <Action
            label="Prova"
            offReason={rtCommandReason({ busy, printer })}
            onPress={() => onProbe(printer.id, printer.name)}
          />
          {actions && <RtButtons {...actions} hub={hub} busy={busy} printer={printer} />}
        </Card>
      )),
    ...hub.printers.map((printer) => (
      <Card key={printer.id} flat={flat} facts={ticketPrinterFacts(hub, printer)}>
        <Action
          label="Prova"
          offReason={
            (busy ? COMMAND_IN_PROGRESS_TEXT : null) ??
            (printer.connectionType === 'ip' ? null : 'per questa stampante l’unica prova è stampare')
          }
          onPress={() => onProbe(printer.id, printer.name)}
        />
      </Card>
    )),
  ];
  if (cards.length === 0) {
    return (
      <PosText tone="muted">Questa cassa non ha stampanti: si aggiungono da Dispositivi, sull’amministrazione.</PosText>
    );
  }
  return flat ? (
    <View>{cards}</View>
  ) : (
    <Row wrap gap="md">
      {cards}
    </Row>
  );
}

type RtButtonsProps = RtActions & Pick<PrinterCardsProps, 'hub' | 'busy'> & { printer: CatalogFiscalPrinter };

function RtButtons({ hub, busy, printer, canCloseFiscalDay, onRun, onConfirm, onReadInfo }: RtButtonsProps) {
  const { id: printerId, name } = printer;
  const can = hub.fiscal.capabilities(printerId);
  const reportReason = fiscalReportReason({ canCloseFiscalDay, busy, printer });
  return (
    <>
      <Action
        label="X"
        offReason={reportReason}
        onPress={() => onRun({ type: 'x_report', printerId }, 'Lettura (X)')}
      />
      <Action
        label="Z"
        offReason={reportReason ?? hub.dayCloseObstacle(printerId)}
        onPress={() =>
          onConfirm({
            title: 'Chiusura fiscale (Z)',
            body: `La chiusura fiscale di «${name}» non si annulla. Procedo?`,
            command: { type: 'z_report', printerId },
          })
        }
      />
      {can?.info && (
        <Action label="Leggi dati RT" offReason={reportReason} onPress={() => onReadInfo(printerId, name)} />
      )}
      <Action
        label="Riavvia"
        offReason={rtCommandReason({ busy, printer }) ?? (can?.restart ? null : 'questo modello non espone il comando')}
        onPress={() =>
          onConfirm({
            title: 'Riavvia la stampante',
            body: `«${name}» resta ferma circa un minuto: durante il riavvio sembra rotta e non lo è.`,
            command: { type: 'restart', printerId },
          })
        }
      />
    </>
  );
}

const Action = ({ label, offReason, onPress }: { label: string; offReason: string | null; onPress: () => void }) => (
  <PosButton label={label} variant="outlined" color="neutral" disabledReason={offReason} onPress={onPress} />
);

function Card({ facts, flat, children }: { facts: PrinterFacts; flat: boolean; children: ReactNode }) {
  return (
    <Panel padded={!flat} style={flat ? styles.flat : styles.card}>
      <PrinterHead {...facts} />
      <Row wrap>{children}</Row>
    </Panel>
  );
}

const styles = StyleSheet.create({
  card: { flexGrow: 1, flexBasis: 260, maxWidth: 420, gap: spacing.sm },
  flat: {
    gap: spacing.sm,
    paddingVertical: spacing.md,
    borderWidth: 0,
    borderRadius: 0,
    borderTopWidth: stroke.thin,
    borderTopColor: colors.hairline,
  },
});
