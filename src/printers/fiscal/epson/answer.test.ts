import { expect, it } from 'vitest';
import { isConclusive, readAnswer, responseDataOf } from './answer';

it.each([
  ['code="PRINTER ERROR" status="39"', 'Errore stampante (status: 39): documento già annullato'],
  ['code="PRINTER ERROR" status="99"', 'Errore stampante (status: 99)'],
  ['code="0" status="2"', 'Errore stampante (status: 2)'],
  ['code="EPTR_REC_EMPTY" status="16"', 'Errore stampante (code: EPTR_REC_EMPTY, status: 16)'],
  ['description="Carta finita &amp; coperchio aperto" code="0" status="2"', 'Carta finita & coperchio aperto'],
  ['', 'Errore stampante sconosciuto'],
])('a refusal with %s reads "%s"', (attributes, error) => {
  expect(readAnswer(`<response success="false" ${attributes}/>`)).toEqual({ success: false, error });
});

it.each([
  [
    '<fiscalReceiptNumber>0042</fiscalReceiptNumber><zRepNumber> 7 </zRepNumber><lastFiscalReceiptDate>5/3/2026</lastFiscalReceiptDate>',
    { fiscalNumber: '0042', zRepNumber: '7', fiscalDate: '05032026' },
  ],
  [
    '<field name="lastDocNum" value="42"/><field name="serialNumber" value="99MEY"/><lastReceiptDate>ieri</lastReceiptDate>',
    { fiscalNumber: '42', printerSerialNumber: '99MEY' },
  ],
])('finds the numbers in %s', (info, numbers) => {
  expect(readAnswer(`<response Success = "TRUE">${info}</response>`)).toEqual({ success: true, ...numbers });
});

it('keeps the blanks of the response data, whose columns count', () => {
  expect(responseDataOf('<responseData>01 Bar &amp; vino  </responseData>')).toBe('01 Bar & vino  ');
});

it.each([
  ['<?xml version="1.0"?><s:Body><response success="true"><a>1</a></response></s:Body>\n', true],
  ['<response success="false" status="3"/>', true],
  ['<?xml version="1.0"?><s:Body><response success="true"><a>1</a></resp', false],
  ['<response success="true"><a/>', false],
  ['<html><body>Riavvio in corso</body></html>', false],
  ['', false],
])('%s settles what became of a document: %s', (xml, settled) => {
  expect(isConclusive(xml)).toBe(settled);
});
