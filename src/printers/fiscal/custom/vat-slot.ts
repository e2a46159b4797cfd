/** A VAT rate as the printer stores it. */
export interface VatSlot {
  index: number;
  vatBasisPoints: number;
  /** Why a slot without a rate is exempt. */
  exemptCode: string;
  programmable: boolean;
  description: string;
}

const RECORD = /^(\d{2})(\d{4})([^])([01])([^]{0,25})$/;

export function parseVatSlot(record: string): VatSlot | null {
  const [, index, rate, exemptCode, programmable, description] = RECORD.exec(record) ?? [];
  if (description === undefined) return null;
  return {
    index: Number(index),
    vatBasisPoints: Number(rate),
    exemptCode: exemptCode!,
    programmable: programmable === '1',
    description: description.trimEnd(),
  };
}

export const notProgrammable = (slot: number): string =>
  `lo slot IVA ${slot} di questa RT non è programmabile (PROGFLAG 0)`;
