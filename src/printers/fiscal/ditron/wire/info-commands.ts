/** What the printer says of itself, by the number that it wants for it. */
export const INFO = {
  serialNumber: 'INFO CODICE=1',
  firmware: 'INFO CODICE=3',
  dayState: 'INFO CODICE=4',
  lastDocument: 'INFO CODICE=10',
  lastClosure: 'INFO CODICE=12',
  state: 'INFO CODICE=19',
  pendingFiles: 'INFO CODICE=20',
  status: 'INFO CODICE=1371',
} as const;

/** The counters of the day and the programmed VAT rates, one entry a line. */
export const ENTRIES = 'LEGGI NF=100';

const dataItem = (item: number) => `DIRECTIO CMD=498,DATA='DATAITEMINTERNAL=${item};'`;

/** "0" is on. */
export const ERECEIPT_SETTING = dataItem(93);
/** "1" is on. */
export const ERECEIPTS_ENABLED = dataItem(512);
export const ERECEIPTS_WAITING = dataItem(515);

export const setEreceipts = (enabled: boolean): string =>
  `DIRECTIO CMD=499,DATA='DATAITEMINTERNAL=93;VALUE=${enabled ? 0 : 1};'`;
