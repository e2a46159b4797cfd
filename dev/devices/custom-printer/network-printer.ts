/*
 * Runs a fiscal printer behind an HTTP server, with failures that can be planned ahead. A POST is
 * read into elements, noted in requests, matched with a planned fault if it is a document, and
 * passed to run, which finds the handler and turns its answer or refusal into XML. A GET collects
 * a digital document instead. What the handlers do stays in the one printer object made at the
 * start, which the caller also gets to look into and change.
 */
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import { text } from 'node:stream/consumers';
import { answeredBy } from '../answered-by';
import { FiscalMemory } from '../fiscal-printer/fiscal-memory';
import { PrinterError, REFUSED } from '../fiscal-printer/printer-error';
import type { CommandElement } from '../fiscal-printer/read-command';
import { listen, stopListening } from '../listen';
import { COMMANDS, CUSTOM_REFUSED, DOCUMENTS, type NetworkPrinter } from './network-commands';
import { factorySettings } from './printer-settings';
import { readRequest } from './read-request';

const PATH = '/xml/printer.htm';

export type NetworkFault =
  | { kind: 'refused'; status: number }
  /** Nothing is printed, and no answer comes or one of the web server's own. */
  | { kind: 'silent' | 'broken' }
  /** The document is printed; then the connection breaks, or the answer is empty or ends in the middle. */
  | { kind: 'cut' | 'blank' | 'half' };

interface Options {
  port?: number | null;
  serialNumber?: string;
  /** "user:password", when it lets nobody else in. */
  credentials?: string;
  now?: () => number;
  /** Sees each document that comes out on paper. */
  show?: (paper: string[]) => void;
}

/** A Custom fiscal printer behind its own web server. */
export async function startCustomPrinter(options: Options = {}) {
  const { port = null, serialNumber = '72MU1234567', credentials, now = Date.now, show } = options;
  const printer: NetworkPrinter = {
    memory: new FiscalMemory(serialNumber, now),
    settings: factorySettings(),
    state: {
      paper: 'ok',
      outOfService: false,
      needsZClosure: false,
      omitsSerialNumber: false,
      hasDigitalLicense: true,
      busyTimes: 0,
      isNextDigital: false,
    },
    pdfs: new Map(),
    now,
    show,
  };
  // Used up in order, one for each document asked for.
  const planned: NetworkFault[] = [];
  /** What it was asked, by the first element of each request. */
  const requests: string[] = [];

  async function answer(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const body = await text(request);
    const basic = credentials && `Basic ${btoa(credentials)}`;
    // Without credentials basic is undefined and everybody gets in. With them, the check comes
    // before PDFs and commands alike.
    if (basic && request.headers.authorization !== basic) return void response.writeHead(401).end('Unauthorized');
    if (request.method === 'GET') return sendPdf(printer, request, response);
    if (request.url !== PATH) return void response.writeHead(404).end();
    const elements = readRequest(body);
    if (!elements?.[0]) return void response.end(refused(REFUSED.unknownCommand));
    requests.push(elements[0].name);

    // Only documents use up a fault, so a status query sent in between leaves it waiting.
    const fault = Object.hasOwn(DOCUMENTS, elements[0].name) ? planned.shift() : undefined;
    // The response is never ended, so the caller hears nothing until it gives up or the connection
    // is closed.
    if (fault?.kind === 'silent') return;
    if (fault?.kind === 'broken') return void response.writeHead(500).end('Internal Server Error');
    // A planned refusal skips run, so nothing is issued. For cut, blank and half, run comes first:
    // the document is in the memory although the till can't tell from the answer.
    const reply = fault?.kind === 'refused' ? refused(fault.status) : run(printer, elements);
    if (fault?.kind === 'cut') response.destroy();
    else if (fault?.kind === 'blank') response.end();
    else response.end(fault?.kind === 'half' ? reply.slice(0, reply.length / 2) : reply);
  }

  const server = createServer(answeredBy(answer));

  // The spread copies references: setting state.paper on what is returned changes the very state
  // that run checks.
  return {
    ...printer,
    port: await listen(server, port),
    requests,
    /** The next document goes wrong. */
    next: (fault: NetworkFault) => void planned.push(fault),
    // Connections left open by a silent fault are closed as well.
    stop: () => stopListening(server, () => server.closeAllConnections()),
  };
}

export type CustomPrinter = Awaited<ReturnType<typeof startCustomPrinter>>;

/**
 * Commands are tried first and skip the checks on paper, service and closure, which hold for
 * documents alone.
 */
function run(printer: NetworkPrinter, elements: readonly CommandElement[]): string {
  const { name, attributes } = elements[0]!;
  const { state } = printer;
  try {
    if (Object.hasOwn(COMMANDS, name)) {
      // The query still succeeds when a closure is due; only its status changes, from 0 to 61.
      const isDue = name === 'queryPrinterStatus' && state.needsZClosure;
      return accepted(COMMANDS[name]!(printer, attributes), isDue ? CUSTOM_REFUSED.needsZClosure : 0);
    }
    if (!Object.hasOwn(DOCUMENTS, name)) throw new PrinterError(REFUSED.unknownCommand);
    // Comes before the closure check, so a printer that is out of paper and also due for closure
    // answers offline.
    if (state.outOfService || state.paper === 'out') throw new PrinterError(REFUSED.offline);
    if (state.needsZClosure && name !== 'printZReport') throw new PrinterError(CUSTOM_REFUSED.needsZClosure);
    return accepted(DOCUMENTS[name]!(printer, elements), 0);
  } catch (error) {
    // Anything but a refusal goes on up to answeredBy, which logs it and drops the connection.
    if (!(error instanceof PrinterError)) throw error;
    return refused(error.status);
  }
}

function sendPdf({ pdfs }: NetworkPrinter, { url = '' }: IncomingMessage, response: ServerResponse): void {
  // The URL has to be exactly the path under which issued stored the document. Collecting it
  // doesn't remove it.
  const pdf = pdfs.get(url);
  if (pdf) response.end(pdf);
  else response.writeHead(404).end();
}

const DECLARATION = '<?xml version="1.0" encoding="utf-8"?>';

const accepted = (answer: Record<string, string | number>, status: number) => {
  // Values are written as they come, so a handler whose text may hold markup has to escape it
  // first, as getHeaderLine does.
  const info = Object.entries(answer).map(([name, value]) => `<${name}>${value}</${name}>`);
  return `${DECLARATION}\n<response success="true" status="${status}">\n${info.join('\n')}\n</response>\n`;
};

const refused = (status: number) => `${DECLARATION}\n<response success="false" status="${status}"/>\n`;
