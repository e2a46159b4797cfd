import { useEffect, useState } from 'react';
import { FISCAL_CLOSE_PERMISSION } from '../../accounts/access/side-menu-voices';
import { messageOf } from '../../domain/message-of';
import { hubService } from '../../links/hub/hub';
import type { CatalogFiscalPrinter } from '../../store/catalogue/records';
import { houseNow } from '../../store/server-clock';
import { readOpenOrders } from '../../store/orders/work-order';
import { hasPermission } from '../../store/permissions/active-permissions';
import { unconfirmedCountOfKind } from '../../sync/outbox/queue/outbox-queries';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { Row } from '../../ui/kit/layout/row';
import { useObserved } from '../../ui/kit/observed';
import { useIsPhone } from '../../ui/kit/screen-class';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../ui/kit/text/pos-text';
import { useTill } from '../../ui/navigation/till';
import { DetailCard, StatTile } from '../../ui/pages/detail/detail-card';
import { DetailScreen } from '../../ui/pages/detail/detail-screen';
import { useOneAtATime } from '../../ui/use-one-at-a-time';
import { useStored } from '../../ui/use-stored';
import { fiscalReportReason } from '../printers/rt-command-reason';
import { checklistRows } from './checklist';
import { ChecklistCard } from './checklist-card';
import { CloseCard } from './close-card';
import { dayTiles, documentRows, periodText, phoneRows } from './day-figures';
import { StepTitle } from './step-title';
import { useFiscalDay } from './use-fiscal-day';

/** Nobody tells when a printer has been heard of. */
const REDRAW_EVERY_MS = 5000;

const TITLE = 'Chiusura fiscale';

/** The end of the day: what is still open, what came in, and the closure of the fiscal printers. */
export function FiscalCloseScreen() {
  const { locationId } = useTill();
  const mayClose = useStored((db) => hasPermission(db, locationId, FISCAL_CLOSE_PERMISSION), [locationId]);
  return (
    <DetailScreen centered>
      {mayClose ? (
        <EndOfDay />
      ) : (
        <DetailCard>
          <PosText>
            Con questo accesso la chiusura cassa non è disponibile: serve un profilo titolare o manager.
          </PosText>
        </DetailCard>
      )}
    </DetailScreen>
  );
}

function EndOfDay() {
  useObserved(hubService.state);
  const [now, setNow] = useState(houseNow);
  useEffect(() => {
    const timer = setInterval(() => setNow(houseNow()), REDRAW_EVERY_MS);
    return () => clearInterval(timer);
  }, []);
  const { locationId } = useTill();
  const figures = useFiscalDay(locationId);
  const unsentPayments = useStored((db) => unconfirmedCountOfKind(db, 'recordPayment'));
  const openOrders = useStored((db) => readOpenOrders(db, locationId), [locationId]);
  const [busy, run] = useOneAtATime();
  const [outcome, setOutcome] = useState<string | null>(null);
  const [asked, setAsked] = useState<Pick<CatalogFiscalPrinter, 'id' | 'name'> | null>(null);
  const dismiss = () => setAsked(null);

  const close = (printerId: string) =>
    void run(async () => {
      setOutcome(null);
      const ending = await hubService
        .runHubCommandLocally({ type: 'z_report', printerId })
        .then(({ ok, error = 'rifiutato' }) => (ok ? 'richiesto' : error), messageOf);
      setOutcome(`${TITLE}: ${ending}`);
      figures.reload();
    });

  const hub = hubService.getHubDeps();
  const reasonOf = (printer: CatalogFiscalPrinter) =>
    fiscalReportReason({ canCloseFiscalDay: true, busy, printer }) ?? hub?.dayCloseObstacle(printer.id) ?? null;
  const printers = (hub?.fiscalPrinters ?? []).map((printer) => {
    const reading = hub!.printerReadings().find(({ printerId }) => printerId === printer.id);
    return {
      id: printer.id,
      name: printer.name,
      health: reading?.health ?? 'out_of_service',
      readAt: reading?.at ?? null,
      reason: reasonOf(printer),
    };
  });
  const { day, methods, documents } = figures;
  const collected = dayTiles(day, methods);
  const issued = documentRows(day, documents);
  const rows = useIsPhone() ? phoneRows(collected, issued) : [collected, ...issued];
  return (
    <>
      <ChecklistCard rows={checklistRows({ unsentPayments, printers, openOrders })} />
      <DetailCard>
        <StepTitle step={2} title="La giornata" note={periodText(day, now)} />
        {rows.map((tiles, index) => (
          <Row key={index}>
            {tiles.map(([label, value]) => (
              <StatTile key={label} label={label} value={value} />
            ))}
          </Row>
        ))}
      </DetailCard>
      <CloseCard {...{ hub, reasonOf, outcome }} onClose={setAsked} />
      <PosDialog
        visible={asked !== null}
        title={TITLE}
        text={`La chiusura di «${asked?.name}» chiude la giornata fiscale e non si annulla.`}
        onDismiss={dismiss}
        actions={
          <PosButton
            label="Chiudi la giornata"
            onPress={() => {
              if (asked) close(asked.id);
              dismiss();
            }}
          />
        }
        cancel={<PosButton label="Annulla" variant="outlined" color="neutral" onPress={dismiss} />}
      />
    </>
  );
}
