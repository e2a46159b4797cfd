import { DECLARATION, element } from './elements';

const command = (child: string) => `${DECLARATION}<printerCommand>${child}</printerCommand>`;

/** Some firmwares take these only with a closing tag of their own. */
const withClosingTag = (name: string, attributes = {}) =>
  command(element(name, attributes).replace(/\/>$/, `></${name}>`));

export const QUERY_STATUS = command('<queryPrinterStatus/>');
export const GET_INFO = command('<getInfo/>');
export const GET_CLOCK = command('<getDateTime/>');
export const GET_DAILY_TOTALS = command('<getDailyTotals/>');
export const GET_HEADER_LINE_COUNT = command('<getHeaderLineCount/>');

/** For the next document only. */
export const DIGITAL_ON = withClosingTag('dematerializedOn');
export const DIGITAL_OFF = withClosingTag('dematerializedOff');
export const GET_DIGITAL = withClosingTag('getDematerialized');
export const deleteDigital = (file: string): string => withClosingTag('deleteDematerialized', { file });

export const getHeaderLine = (rowNum: number): string => command(element('getHeaderLine', { rowNum }));
export const setHeaderLine = (rowNum: number, description: string): string =>
  command(element('setHeaderLine', { description, rowNum, type: 1 }));
export const getVatRate = (numVat: number): string => command(element('getVatRate', { numVat }));
export const setVatRate = (numVat: number, basisPoints: number): string =>
  command(element('setVatRate', { numVat, vatRate: String(basisPoints).padStart(4, '0') }));
export const setClock = (date: string): string => command(element('setDateTime', { date }));
