import type { IncomingMessage, ServerResponse } from 'node:http';
import { createServer } from 'node:https';
import { text } from 'node:stream/consumers';
import { answeredBy } from '../answered-by';
import { FiscalMemory } from '../fiscal-printer/fiscal-memory';
import { PrinterError } from '../fiscal-printer/printer-error';
import { listen, stopListening } from '../listen';
import type { DitronState } from './ditron-body';
import { printsSomething, runBatch } from './run-batch';
import { selfSignedCertificate } from './self-signed-certificate';
import { WecRefusal } from './wec-refusal';

const PATH = '/cmd/wec';
const COPY = /^\/digitalreceipt\/images\?number=(\d{4})(\d{4})&format=png$/;

/** One black dot. */
const PICTURE = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAAAAAA6fptVAAAACklEQVR4nGNgAAAAAgABSK+kcQAAAABJRU5ErkJggg==',
  'base64',
);

export type DitronFault =
  | { kind: 'refused'; text: string }
  /** Nothing is printed, and no answer comes, or one that its web server made up. */
  | { kind: 'silent' | 'http_500' }
  /** The document is printed; then the connection breaks, or the answer never comes, or it is the last thing heard. */
  | { kind: 'cut' | 'mute' | 'gone' };

interface DitronPrinterOptions {
  port?: number | null;
  serialNumber?: string;
  now?: () => number;
  /** Sees each document as it comes out. */
  show?: (paper: string[]) => void;
}

/** A fiscal printer that is worked like a till with keys, in batches of text, and adds up every receipt itself. */
export async function startDitronPrinter(options: DitronPrinterOptions = {}) {
  const { port = null, serialNumber = '72MU0012345', now = Date.now, show } = options;
  const memory = new FiscalMemory(serialNumber, now);
  const state: DitronState & { silent: boolean } = {
    service: 4,
    flags: 0,
    sealedAt: now(),
    isDigital: false,
    vatRates: [22, 10, 4, 0, 0, 0, 0, 0],
    departments: new Map(),
    /** It takes connections and says nothing. */
    silent: false,
  };
  const planned: DitronFault[] = [];
  const batches: string[][] = [];
  const picturesAskedFor = new Set<string>();

  function answerBatch(body: string, response: ServerResponse): void {
    const commands = body.split('\n');
    const isWhole = commands.pop() === '' && commands.pop() === 'wecfine';
    batches.push(commands);
    const fault = printsSomething(commands) ? planned.shift() : undefined;
    if (state.silent || fault?.kind === 'silent') return;
    if (fault?.kind === 'http_500') return void response.writeHead(500).end();
    let reply: string;
    try {
      if (!isWhole) throw new WecRefusal('manca wecfine');
      if (fault?.kind === 'refused') throw new WecRefusal(fault.text);
      const lines = runBatch({ memory, state, show }, commands);
      reply = lines.map((line) => `${line}\r\n`).join('');
    } catch (error) {
      if (!(error instanceof WecRefusal || error instanceof PrinterError)) throw error;
      reply = `\r\nERRORE ${error.message}\r\n`;
    }
    if (fault?.kind === 'mute') return;
    if (fault?.kind === 'cut') return void response.destroy();
    if (fault?.kind === 'gone') response.on('finish', () => server.close());
    response.end(reply);
  }

  /** The picture takes a moment: whoever asks for it first is too early. */
  function answerCopy(url: string, response: ServerResponse): void {
    const [, z, number] = COPY.exec(url) ?? [];
    const document = memory.documents.find((one) => one.zNumber === Number(z) && one.number === Number(number));
    const isReady = document !== undefined && picturesAskedFor.has(url);
    picturesAskedFor.add(url);
    if (isReady) response.end(PICTURE);
    else response.writeHead(404).end();
  }

  async function answer(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const { method, url = '' } = request;
    const body = await text(request);
    if (method === 'GET') answerCopy(url, response);
    else if (method === 'POST' && url === PATH) answerBatch(body, response);
    else response.writeHead(404).end();
  }

  const server = createServer(selfSignedCertificate(serialNumber), answeredBy(answer));

  return {
    port: await listen(server, port),
    memory,
    state,
    /** What it was sent, oldest first. */
    batches,
    /** The next document or report goes wrong. */
    next: (fault: DitronFault) => void planned.push(fault),
    stop: () => stopListening(server, () => server.closeAllConnections()),
  };
}

export type DitronPrinter = Awaited<ReturnType<typeof startDitronPrinter>>;
