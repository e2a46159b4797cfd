import { useEffect } from 'react';
import { TILL_CATALOG_DEPS } from '../../../accounts/access/till-catalog-deps';
import { printStackSessionOf } from '../../../accounts/bar/device-mode';
import { CardScreen } from '../../../card/diagnostics/card-screen';
import { setCashDrawerOpener } from '../../../checkout/services/cash-drawer';
import { setCheckoutPrinting } from '../../../checkout/services/checkout-printing';
import { startTillPrinting } from '../../../links/hub/boot/start-till-printing';
import { hubService } from '../../../links/hub/hub';
import { hubElection, iotConnectionManager, iotHubService } from '../../../links/iot/iot';
import { resolveMother } from '../../../links/lan/use-lan-boot';
import { NO_DEVICES, type TillDevices } from '../../../links/till-devices';
import { noteSkippedPreBill } from '../../../print/pre-bills/pre-bill-alert';
import { setActivePrinterProbe } from '../../../print/stack/active-printer-probe';
import { setPrintService } from '../../../print/stack/print-service';
import { openSunmiCashDrawer } from '../../../printers/transports/sunmi';
import type { TillSession } from '../../../store/session/till-session';
import { setActiveTicketPrinter } from '../../../sync/gestures/kitchen/ticket-printer';
import type { LocalStack } from '../local-stack';
import { isSilent } from '../../session/hub/silent-hub';
import { useTill } from '../../../ui/navigation/till';

/** Prints for as long as the session stands. A handheld leaves it to its mother till. */
export function usePrintServices(session: TillSession): void {
  const { db, engine } = useTill();
  const { locationId, terminalId } = session;
  const prints = printStackSessionOf(session) !== null;
  useEffect(
    () => (prints ? startPrintServices({ db, engine }, locationId, terminalId) : undefined),
    [db, engine, locationId, terminalId, prints],
  );
}

function isHubSilent(): boolean {
  const sample = hubElection.presence.get();
  if (sample === null) return iotConnectionManager.isHubUnopened();
  return sample.presence.connected === false || isSilent(sample);
}

/** Answers what ends it. */
function startPrintServices({ db, engine }: LocalStack, locationId: string, terminalId: string): () => void {
  const { stack, stop } = startTillPrinting({
    db,
    engine,
    locationId,
    terminalId,
    hubService,
    executor: TILL_CATALOG_DEPS,
    publish: iotHubService.publish,
  });
  setPrintService({ db, stack });
  setActivePrinterProbe((printerId) => stack.probeOne(printerId, { recheckSettings: true }));
  setActiveTicketPrinter(stack.printTicket);
  const { emitReceipt, printCopy, copyRoute } = stack;
  setCheckoutPrinting({ emitReceipt, printCopy, copyRoute, noteSkippedPreBill, isHubSilent });
  setCashDrawerOpener(openSunmiCashDrawer);

  return () => {
    setActivePrinterProbe(null);
    setActiveTicketPrinter(null);
    setCheckoutPrinting(null);
    setPrintService(null);
    stop();
  };
}

export const TILL_DEVICES: TillDevices = {
  ...NO_DEVICES,
  runHubCommandLocally: hubService.runHubCommandLocally,
  iotConnectionManager,
  getHubPresenceSample: hubElection.presence.get,
  subscribeHubPresence: hubElection.presence.subscribe,
  resolveMother,
  CardScreen,
};
