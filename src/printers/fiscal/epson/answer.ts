import { toFiscalDateDigits } from '../documents/fiscal-date';
import type { FiscalResult } from '../documents/fiscal-result';
import { epsonErrorText } from './status-texts';

// Firmwares nest and name what they answer in different ways, so every value is looked for by name, wherever it stands.

export type EpsonAnswer = Omit<FiscalResult, 'at'>;

export const isAccepted = (xml: string): boolean => /\bsuccess\s*=\s*"true"/i.test(xml);

/** Whether the printer said yes or no, and said it to the end. Anything less leaves open what is on paper. */
export function isConclusive(xml: string): boolean {
  const root = /<([\w:.-]+)[^<>]*>/.exec(xml);
  if (!root || !/\bsuccess\s*=\s*"(true|false)"/i.test(xml)) return false;
  return xml.trimEnd().endsWith(root[0].endsWith('/>') ? root[0] : `</${root[1]}>`);
}

export function readAnswer(xml: string): EpsonAnswer {
  if (!isAccepted(xml)) return { success: false, error: refusalOf(xml) };
  const fiscalDate =
    elementOf(xml, 'fiscalReceiptDate', 'lastReceiptDate', 'lastFiscalReceiptDate') ?? pairOf(xml, 'lastReceiptDate');
  return {
    success: true,
    fiscalNumber:
      digitsOf(elementOf(xml, 'fiscalReceiptNumber', 'lastDocNum', 'lastFiscalReceiptNum')) ??
      pairOf(xml, 'lastDocNum'),
    fiscalDate: toFiscalDateDigits(fiscalDate),
    zRepNumber: digitsOf(elementOf(xml, 'zRepNumber')) ?? pairOf(xml, 'zRepNumber'),
    printerSerialNumber: elementOf(xml, 'serialNumber') ?? pairOf(xml, 'serialNumber'),
  };
}

export const refusalCodeOf = (xml: string): { code?: string; status?: string } => ({
  code: attributesOf(xml, 'code').find((value) => !value.startsWith('0')),
  status: attributesOf(xml, 'status')[0],
});

export function refusalOf(xml: string): string {
  const description = attributesOf(xml, 'description')[0];
  const { code, status } = refusalCodeOf(xml);
  if (description) return description;
  if (code === 'PRINTER ERROR' && status) {
    const text = epsonErrorText(status);
    return `Errore stampante (status: ${status})${text ? `: ${text}` : ''}`;
  }
  const facts = [code && `code: ${code}`, status && `status: ${status}`].filter(Boolean);
  return facts.length > 0 ? `Errore stampante (${facts.join(', ')})` : 'Errore stampante sconosciuto';
}

/** What a command in the printer's own numbers brought back: a text whose columns have a meaning, blanks included. */
export const responseDataOf = (xml: string): string | undefined =>
  textBetween(xml, 'responseData') ?? pairOf(xml, 'responseData');

const DAY_OPEN: Record<string, boolean> = { '1': true, '0': false };

/** From the answer to the status of the RT; null when it doesn't say. */
export const dayOpenIn = (xml: string): boolean | null => DAY_OPEN[elementOf(xml, 'rtDailyOpen') ?? ''] ?? null;

/** The text of the first of these elements that has any. */
export function elementOf(xml: string, ...names: readonly string[]): string | undefined {
  for (const name of names) {
    const text = textBetween(xml, name)?.trim();
    if (text) return text;
  }
  return undefined;
}

const textBetween = (xml: string, name: string) =>
  unescapeXml(new RegExp(`<${name}(?:\\s[^<>]*)?>([^<]+)</${name}\\s*>`, 'i').exec(xml)?.[1]);

const pairOf = (xml: string, name: string) =>
  unescapeXml(new RegExp(`\\bname\\s*=\\s*"${name}"\\s+value\\s*=\\s*"([^"]*)"`, 'i').exec(xml)?.[1]);

const attributesOf = (xml: string, name: string) =>
  Array.from(xml.matchAll(new RegExp(`\\b${name}\\s*=\\s*"([^"]+)"`, 'gi')), ([, value]) => unescapeXml(value)!);

const digitsOf = (text: string | undefined) => text?.replace(/\D/g, '') || undefined;

const CHARACTERS: Record<string, string> = { amp: '&', lt: '<', gt: '>', quot: '"', apos: "'" };
const unescapeXml = (text: string | undefined) =>
  text?.replace(/&(amp|lt|gt|quot|apos);/g, (_entity, name: string) => CHARACTERS[name]!);
