import type { PrinterReading } from '../printers/printer-readings';

/** What came of asking a printer how it is. `reason` is for whoever asked. */
export type ProbeResult = { status: 'read'; reading: PrinterReading } | { status: 'skipped'; reason: string };

export const skipped = (reason: string): ProbeResult => ({ status: 'skipped', reason });
