import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import { text } from 'node:stream/consumers';
import { answeredBy } from '../answered-by';
import { listen, stopListening } from '../listen';
import { ERECEIPTS } from './direct-io';
import { FiscalMemory } from './fiscal-memory';
import { PrinterError } from './printer-error';
import { readCommand } from './read-command';
import { factorySettings } from './rt-settings';
import { isDocument, runCommand, type Answer } from './run-command';
import { zReportJson } from './z-report';

const PATH = '/cgi-bin/fpmate.cgi';
const Z_REPORT_PATH = '/www/json_files/zrep.json';

export type FiscalFault =
  | { kind: 'refused'; status: number }
  /** Nothing is printed, and no answer comes, or one that its web server made up. */
  | { kind: 'silent' | 'http_500' }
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
  const settings = factorySettings();
  const state = {
    paper: 'ok' as 'ok' | 'low' | 'out',
    outOfService: false,
    needsZClosure: false,
    drawerOpenings: 0,
    refusesLottery: false,
    /** It takes connections and says nothing. */
    silent: false,
    /** How long a restart takes. Null: somebody has to switch it on again. */
    restartMs: 3000 as number | null,
    ignoresRestarts: false,
  };
  const planned: FiscalFault[] = [];

  async function answer(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const command = readCommand(await text(request));
    if (request.method === 'GET' && request.url === Z_REPORT_PATH) return sendZReport(response);
    if (request.method !== 'POST' || request.url?.split('?')[0] !== PATH) return void response.writeHead(404).end();
    if (!command) return void response.end(refused('PARSER_ERROR', ''));

    const fault = isDocument(command) ? planned.shift() : undefined;
    if (state.silent || fault?.kind === 'silent') return;
    if (fault?.kind === 'http_500') return void response.writeHead(500).end('Internal Server Error');
    const restart = () => void response.on('finish', () => void goDown());
    let reply: string;
    try {
      if (fault?.kind === 'refused') throw new PrinterError(fault.status);
      reply = accepted(runCommand({ memory, state, settings, restart, show }, command));
    } catch (error) {
      if (!(error instanceof PrinterError)) throw error;
      reply = refused('PRINTER ERROR', error.status);
    }
    if (fault?.kind === 'mute') return;
    if (fault?.kind === 'cut') response.destroy();
    else response.end(reply.slice(0, reply.length * (fault ? HEARD[fault.kind] : 1)));
  }

  function sendZReport(response: ServerResponse): void {
    const report = settings.savesZReport ? memory.lastZReport : null;
    if (report) response.end(zReportJson(report, memory.serialNumber));
    else response.writeHead(404).end();
  }

  const newServer = () => createServer(answeredBy(answer));
  let server = newServer();
  const ownPort = await listen(server, port);

  const switchOff = () => stopListening(server, () => server.closeAllConnections());
  async function switchOn(): Promise<void> {
    server = newServer();
    await listen(server, ownPort);
  }
  let comingBack: NodeJS.Timeout | undefined;
  function goDown(): void {
    if (state.ignoresRestarts) return;
    void switchOff();
    if (state.restartMs !== null) comingBack = setTimeout(() => void switchOn(), state.restartMs);
  }

  return {
    port: ownPort,
    memory,
    state,
    settings,
    switchOff,
    switchOn,
    /** What the e-receipt service shows at a document's public address. */
    documentAt: (url: string) => memory.documents.find(({ id, outcome }) => outcome === '00' && url === ERECEIPTS + id),
    /** The next document goes wrong. */
    next: (fault: FiscalFault) => void planned.push(fault),
    async stop(): Promise<void> {
      clearTimeout(comingBack);
      await switchOff();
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
