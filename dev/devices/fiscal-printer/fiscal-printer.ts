import { createServer } from 'node:http';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { text } from 'node:stream/consumers';
import { listen } from '../listen';
import { FiscalMemory } from './fiscal-memory';
import { PrinterError } from './printer-error';
import { readCommand } from './read-command';
import { isDocument, runCommand } from './run-command';
import type { Answer } from './run-command';

const PATH = '/cgi-bin/fpmate.cgi';

export type FiscalFault =
  | { kind: 'refused'; status: number }
  /** Nothing is printed, and no answer comes. */
  | { kind: 'silent' }
  /** The document is printed; then the connection breaks, or the answer is empty, ends in the middle, or never comes. */
  | { kind: 'cut' | 'blank' | 'half' | 'mute' };

/** How much of its answer gets out. */
const HEARD = { refused: 1, blank: 0, half: 0.5 };

interface FiscalPrinterOptions {
  port?: number | null;
  serialNumber?: string;
  now?: () => number;
  /** Sees each document as it comes out. */
  show?: (paper: string[]) => void;
}

/** A fiscal printer that believes no till: it adds up every receipt itself and refuses what doesn't hold. */
export async function startFiscalPrinter(options: FiscalPrinterOptions = {}) {
  const { port = null, serialNumber = '99MEY012345', now = Date.now, show } = options;
  const memory = new FiscalMemory(serialNumber, now);
  const state = {
    paper: 'ok' as 'ok' | 'low' | 'out',
    outOfService: false,
    needsZClosure: false,
    drawerOpenings: 0,
    /** It takes connections and says nothing. */
    silent: false,
  };
  const planned: FiscalFault[] = [];

  async function answer(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const command = readCommand(await text(request));
    if (request.method !== 'POST' || request.url?.split('?')[0] !== PATH) return void response.writeHead(404).end();
    if (!command) return void response.end(refused('PARSER_ERROR', ''));

    const fault = isDocument(command) ? planned.shift() : undefined;
    if (state.silent || fault?.kind === 'silent') return;
    let reply: string;
    try {
      if (fault?.kind === 'refused') throw new PrinterError(fault.status);
      reply = accepted(runCommand({ memory, state, show }, command));
    } catch (error) {
      if (!(error instanceof PrinterError)) throw error;
      reply = refused('PRINTER ERROR', error.status);
    }
    if (fault?.kind === 'mute') return;
    if (fault?.kind === 'cut') response.destroy();
    else response.end(reply.slice(0, reply.length * (fault ? HEARD[fault.kind] : 1)));
  }

  const server = createServer((request, response) => {
    answer(request, response).catch((error: unknown) => {
      console.error('The fiscal printer failed', error);
      response.destroy();
    });
  });

  return {
    port: await listen(server, port),
    memory,
    state,
    /** The next document goes wrong. */
    next: (fault: FiscalFault) => void planned.push(fault),
    async stop(): Promise<void> {
      const closed = new Promise((done) => server.close(done));
      server.closeAllConnections();
      await closed;
    },
  };
}

export type FiscalPrinter = Awaited<ReturnType<typeof startFiscalPrinter>>;

const response = (attributes: string, info: string) =>
  `<?xml version="1.0" encoding="utf-8"?>
<soapenv:Envelope xmlns:soapenv="http://schemas.xmlsoap.org/soap/envelope/"><soapenv:Body>
<response ${attributes}><addInfo>${info}</addInfo></response>
</soapenv:Body></soapenv:Envelope>`;

const accepted = (answer: Answer) =>
  response(
    'success="true" code="" status=""',
    Object.entries(answer)
      .map(([name, value]) => `<${name}>${value}</${name}>`)
      .join(''),
  );

const refused = (code: string, status: number | '') =>
  response(`success="false" code="${code}" status="${status}"`, '');
