import type { FiscalResult } from '../../../printers/fiscal/documents/fiscal-result';

/** The last Z by the printer's own count. */
export interface CountedZ {
  closures: number;
  /** Null when the printer doesn't say. */
  serialNumber: string | null;
}

export const countedZ = ({ closures, serialNumber }: CountedZ, at: string): FiscalResult => ({
  success: true,
  zRepNumber: String(closures),
  printerSerialNumber: serialNumber ?? undefined,
  at,
});
