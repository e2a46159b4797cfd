import { NOT_PRINTING_TEXT } from '../../sync/gestures/kitchen/ticket-printer';
import { skipped, type ProbeResult } from '../fiscal/probes/probe-result';

type PrinterProbe = (printerId: string) => Promise<ProbeResult>;

let active: PrinterProbe | null = null;

/** For as long as this device prints; null when it stops. */
export function setActivePrinterProbe(probe: PrinterProbe | null): void {
  active = probe;
}

export const probeActivePrinter: PrinterProbe = async (printerId) => active?.(printerId) ?? skipped(NOT_PRINTING_TEXT);
