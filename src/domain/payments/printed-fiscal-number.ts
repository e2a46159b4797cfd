/** The two numbers of a fiscal document as its printer writes them, with or without leading zeros. */
export interface PrintedNumbers {
  zRepNumber: string;
  fiscalNumber: string;
}

const PRINTED_NUMBER = /^(\d{4})-(\d{4})$/;

export const formatPrintedNumber = ({ zRepNumber, fiscalNumber }: PrintedNumbers) =>
  `${zRepNumber.padStart(4, '0')}-${fiscalNumber.padStart(4, '0')}`;

/** `sample` holds the last numbers of the same printer: a short one tells that it writes no leading zeros. */
export function parsePrintedNumber(text: string, sample: PrintedNumbers | null): PrintedNumbers | null {
  const match = PRINTED_NUMBER.exec(text.trim());
  if (!match) return null;
  return {
    zRepNumber: writtenLike(sample?.zRepNumber, match[1]!),
    fiscalNumber: writtenLike(sample?.fiscalNumber, match[2]!),
  };
}

const writtenLike = (sample: string | undefined, digits: string) =>
  sample !== undefined && sample.length < digits.length ? String(Number(digits)) : digits;
