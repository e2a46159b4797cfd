/*
 * Carries out what a network printer is asked, looked up by the name of the request's first
 * element. Entries of DOCUMENTS get the whole list of elements, those of COMMANDS only the first
 * one's attributes. A receipt is built up on an OpenReceipt by RECEIPT_STEPS, closed, issued by
 * the fiscal memory, and then put out by issued, on paper or as a PDF. The handlers share one
 * NetworkPrinter and change its state directly, and a refusal leaves them as a thrown error, not
 * as an answer.
 */
import { digits } from '../digits';
import { drawDocument } from '../fiscal-printer/draw-document';
import type { FiscalDocument, FiscalMemory } from '../fiscal-printer/fiscal-memory';
import { PrinterError, REFUSED } from '../fiscal-printer/printer-error';
import type { CommandElement } from '../fiscal-printer/read-command';
import { must, OpenReceipt } from './open-receipt';
import { clockDigits, vatRecord, type PrinterSettings } from './printer-settings';

export const CUSTOM_REFUSED = { needsZClosure: 61, busy: 75, noLicense: 78 } as const;

export interface NetworkPrinter {
  memory: FiscalMemory;
  settings: PrinterSettings;
  state: {
    paper: 'ok' | 'low' | 'out';
    outOfService: boolean;
    /**
     * While this is set, run refuses every document but printZReport, which clears it.
     */
    needsZClosure: boolean;
    /** Some firmwares don't name themselves in what they answer to a document. */
    omitsSerialNumber: boolean;
    hasDigitalLicense: boolean;
    /** How many more times it is too busy for anything digital. */
    busyTimes: number;
    /**
     * Good for one document: dematerializedOn sets it, and issued or dematerializedOff clears it.
     */
    isNextDigital: boolean;
  };
  /** The digital documents that nobody has collected, by their paths. */
  pdfs: Map<string, Buffer>;
  now: () => number;
  show?: (paper: string[]) => void;
}

type Attributes = CommandElement['attributes'];
type Answer = Record<string, string | number>;

/**
 * A missing attribute is refused just like an empty one, a sign or a decimal point, so amounts
 * arrive here already in cents and quantities in thousandths: 1500 is one and a half.
 */
const wholeNumber = (text: string | undefined) => {
  must(/^\d+$/.test(text ?? ''));
  return Number(text);
};

/**
 * Each step changes the same open receipt, so the order of the elements is the order of its lines
 * and payments.
 */
const RECEIPT_STEPS: Record<string, (receipt: OpenReceipt, attributes: Attributes) => void> = {
  directIO(receipt, { command, data = '' }) {
    must((command === '1060' || command === '1061') && data.startsWith('01'), REFUSED.unknownCommand);
    // The 01 required above is cut off again: 01TAVOLO passes on TAVOLO.
    receipt.name(data.slice(2));
  },
  setLotteryCode: (receipt, { code = '' }) => receipt.play(code),
  printRecItem(receipt, { description = '', unitPrice, department, idVat, quantity }) {
    must(department === idVat && description.length <= 38);
    receipt.sell({
      description,
      thousandths: wholeNumber(quantity),
      unitPriceCents: wholeNumber(unitPrice),
      department: wholeNumber(department),
    });
  },
  printRecItemAdjustment(receipt, { adjustmentType, description = '', amount }) {
    must(adjustmentType === '3');
    receipt.takeOff(description, wholeNumber(amount));
  },
  printRecTotal: (receipt, { description = '', payment, paymentType }) =>
    receipt.pay({ description, type: wholeNumber(paymentType), amountCents: wholeNumber(payment) }),
};

function readReceipt(elements: readonly CommandElement[]) {
  // Checked before any step runs. A request with the opening element alone fails here too, since
  // its last element is then the opening one.
  must(elements.at(-1)?.name === 'endFiscalReceiptCut', REFUSED.sequence);
  const receipt = new OpenReceipt();
  // The first and last elements only open and close the receipt, so they are no steps.
  for (const { name, attributes } of elements.slice(1, -1)) {
    must(Object.hasOwn(RECEIPT_STEPS, name), REFUSED.unknownCommand);
    RECEIPT_STEPS[name]!(receipt, attributes);
  }
  return receipt.close();
}

/**
 * Runs once the fiscal memory already holds the document, and decides only how it comes out and
 * what is answered.
 */
function issued(printer: NetworkPrinter, document: FiscalDocument): Answer {
  const { memory, state, pdfs, now } = printer;
  const { date, number, zNumber } = document;
  if (state.isNextDigital) {
    // The document's date has the day first, the file name the year first: 05032024 becomes
    // 20240305.
    const day = date.slice(4) + date.slice(2, 4) + date.slice(0, 2);
    const name = `${day}_Z${digits(zNumber, 4)}_N${digits(number, 4)}_${memory.serialNumber}.pdf`;
    pdfs.set(`/dematerialized/${name}`, Buffer.from(`%PDF-1.4\n${name}\n%%EOF`));
  } else printer.show?.(drawDocument(document, memory.serialNumber));
  state.isNextDigital = false;
  // The first six digits of the clock are the date, so 0503241407 leaves 14 and 07.
  const [hour, minute] = clockDigits(now()).slice(6).match(/../g)!;
  return {
    fiscalDoc: digits(number, 4),
    dateTime: `${date.slice(0, 2)}/${date.slice(2, 4)}/${date.slice(4)} ${hour}:${minute}`,
    nClose: digits(zNumber, 4),
    ...(!state.omitsSerialNumber && { fiscalSerial: memory.serialNumber }),
  };
}

export const DOCUMENTS: Record<string, (printer: NetworkPrinter, elements: readonly CommandElement[]) => Answer> = {
  // Reading and issuing come before issued is entered, so a refused receipt leaves isNextDigital
  // set for the next one.
  beginFiscalReceipt: (printer, elements) => issued(printer, printer.memory.issue(readReceipt(elements))),
  beginRtDocAnnulment(printer, [annulment]) {
    const { docRefZ, docRefNumber, docDate = '', fiscalSerial = '', checkOnly } = annulment!.attributes;
    // The request writes the year with two digits and the memory takes four: 050324 becomes
    // 05032024.
    must(checkOnly === '0' && /^\d{6}$/.test(docDate));
    const voided = {
      zNumber: wholeNumber(docRefZ),
      number: wholeNumber(docRefNumber),
      date: `${docDate.slice(0, 4)}20${docDate.slice(4)}`,
      serialNumber: fiscalSerial,
    };
    return issued(printer, printer.memory.void(voided));
  },
  printXReport: () => ({}),
  printZReport({ memory, state }) {
    state.needsZClosure = false;
    // Counted up before it is read, so the answer carries the number of the closure just made.
    return { nClose: digits(++memory.closures, 4) };
  },
};

const yesNo = (holds: boolean) => (holds ? 'SI' : 'NO');
const PAPER_FLAGS = { ok: '000', low: '001', out: '010' };

/**
 * The licence is checked first, so without one no busy time is used up. With busyTimes at 2, two
 * calls are refused as busy and the third goes through.
 */
function mustBeDigital({ state }: NetworkPrinter): void {
  must(state.hasDigitalLicense, CUSTOM_REFUSED.noLicense);
  if (state.busyTimes === 0) return;
  state.busyTimes--;
  throw new PrinterError(CUSTOM_REFUSED.busy);
}

/**
 * Unlike documents, these are answered even when the printer is out of paper, out of service or
 * due for closure.
 */
export const COMMANDS: Record<string, (printer: NetworkPrinter, attributes: Attributes) => Answer> = {
  queryPrinterStatus: ({ state }) => ({ printerStatus: PAPER_FLAGS[state.paper], cpuRel: '3.02' }),
  getInfo: ({ memory, state }) => ({
    fiscalSerial: memory.serialNumber,
    serialNumber: memory.serialNumber,
    zSetNumber: memory.closures,
    certValidTo: '31/12/2033',
    fpuState: state.outOfService ? 'FUORI SERVIZIO' : 'IN SERVIZIO',
    demoMode: yesNo(false),
  }),
  getDateTime: ({ now }) => ({ responseBuf: clockDigits(now()) }),
  getDailyTotals({ memory: { day } }) {
    const receipts = day.documents.filter(({ kind }) => kind === 'receipt');
    return {
      receiptsNum: receipts.length,
      receiptsTot: day.totalCents,
      creditNoteNum: 0,
      canceledReceipsNum: 0,
      telematicCancelRecNum: day.documents.length - receipts.length,
      telematicRefundRecNum: 0,
    };
  },
  getHeaderLineCount: ({ settings }) => ({ responseBuf: settings.headerRows.length }),
  getHeaderLine({ settings }, { rowNum }) {
    const row = wholeNumber(rowNum);
    // The length sent is that of the padded text before escaping, so a row of up to 44 characters
    // says 44 even when an ampersand makes it longer on the wire.
    const text = settings.headerRows[row - 1]!.padEnd(44);
    // The ampersand goes first; otherwise the one in &lt; would be escaped a second time.
    const written = text.replace(/&/g, '&amp;').replace(/</g, '&lt;');
    return { responseBuf: `${row}1${text.length}${written}` };
  },
  setHeaderLine({ settings }, { description = '', rowNum }) {
    must(description !== '');
    settings.headerRows[wholeNumber(rowNum) - 1] = description;
    return {};
  },
  getVatRate: ({ settings }, { numVat }) => ({ responseBuf: vatRecord(settings, wholeNumber(numVat)) }),
  setVatRate({ settings }, { numVat, vatRate = '' }) {
    must(/^\d{4}$/.test(vatRate));
    // Four digits in hundredths of a percent: 2200 is 22%. Slots are counted from 1 in the request
    // and from 0 here.
    settings.vatSlots[wholeNumber(numVat) - 1]!.vatBasisPoints = Number(vatRate);
    return {};
  },
  setDateTime({ settings }, { date = '' }) {
    must(/^\d{10}$/.test(date));
    settings.clockSetTo = date;
    return {};
  },
  dematerializedOn(printer) {
    mustBeDigital(printer);
    printer.state.isNextDigital = true;
    return {};
  },
  dematerializedOff({ state }) {
    state.isNextDigital = false;
    return {};
  },
  getDematerialized(printer) {
    mustBeDigital(printer);
    // A Map keeps the order of insertion, so the first key is the oldest document. It stays first
    // until deleteDematerialized is called with its path, so a till has to delete one to be told
    // of the next.
    const [oldest = ''] = printer.pdfs.keys();
    return { readyCount: printer.pdfs.size, pdfLink: oldest };
  },
  deleteDematerialized({ pdfs }, { file = '' }) {
    must(pdfs.delete(file), REFUSED.missing);
    return {};
  },
};
