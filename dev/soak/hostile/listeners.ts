import { runCardPayment } from '../../../src/card/terminal/card-exchanges';
import { asciiBytes } from '../../../src/card/terminal/protocol/ascii';
import { ACK_FRAME, buildFrame, KEEPALIVE } from '../../../src/card/terminal/protocol/framing';
import { publishCloudOutcome } from '../../../src/card/cloud/outcome-news';
import { parseInvoicingQr } from '../../../src/domain/fiscal-identity/invoicing-qr';
import { parseWebViewMessage } from '../../../src/domain/works/web-panel';
import { parseHubCommand } from '../../../src/links/hub/commands/hub-command';
import { parseTerminalCommand } from '../../../src/links/iot/commands/terminal-command';
import { createIotHubService } from '../../../src/links/iot/iot-hub-service';
import { linkToPhone } from '../../../src/platform/hands-free/link-to-phone';
import { MAX_ANSWER_BYTES } from '../../../src/platform/http/send-once';
import { ResponseReader } from '../../../src/platform/http/response-reader';
import type { MqttEvents } from '../../../src/platform/mqtt/mqtt';
import { CommandLine } from '../../../src/printers/fiscal/custom-serial/command-line';
import { buildFrame as buildSerialFrame } from '../../../src/printers/fiscal/custom-serial/frame';
import * as custom from '../../../src/printers/fiscal/custom/answer';
import * as ditron from '../../../src/printers/fiscal/ditron/wire/answers';
import { entriesIn, vatRatesIn } from '../../../src/printers/fiscal/ditron/readings/entries';
import { toFiscalDateDigits } from '../../../src/printers/fiscal/documents/fiscal-date';
import * as epson from '../../../src/printers/fiscal/epson/answer';
import { parseZReportJson } from '../../../src/printers/fiscal/epson/readings/z-report';
import { handheld } from './handheld';
import type { Listener } from './listener';
import { motherTill } from './mother-till';

const utf8 = (text: string) => new TextEncoder().encode(text);
const textOf = (bytes: Uint8Array) => new TextDecoder().decode(bytes);

const cardTerminal: Listener = {
  samples: [ACK_FRAME, Uint8Array.of(KEEPALIVE), buildFrame(asciiBytes('000000010s00000000001224190000'))],
  async meet() {
    let hear = (_bytes: Uint8Array): void => {};
    let hangUp = (_error: Error | null): void => {};
    const connect = async () => ({
      write() {},
      onData: (handler: typeof hear) => void (hear = handler),
      onClose: (handler: typeof hangUp) => void (hangUp = handler),
      close: () => hangUp(null),
    });
    const config = { ip: '10.0.0.9', port: 9105, tid: '1', cashRegisterId: '1' };
    const paid = runCardPayment({ connect, now: () => performance.now() }, { config, amountCents: 100 });
    await connect();
    return {
      hear: (bytes) => hear(bytes),
      end() {
        hangUp(null);
        return paid;
      },
    };
  },
};

/** Every make looks at what it was told in its own way. */
function readAnswers(text: string): void {
  for (const { isConclusive, readAnswer } of [epson, custom]) if (isConclusive(text)) readAnswer(text);
  epson.readAnswer(text);
  epson.responseDataOf(text);
  epson.dayOpenIn(text);
  parseZReportJson(text);
  custom.readAnswer(text);
  custom.dailyTotalsOf(text);
  const { answers } = ditron.expectedAnswers(text, 5);
  vatRatesIn(entriesIn(ditron.beforeError(text).lines));
  toFiscalDateDigits(answers[0]);
  ditron.documentReferenceIn(answers[0]);
}

const inHttp = (body: string) => utf8(`HTTP/1.1 200 OK\r\nContent-Length: ${body.length}\r\n\r\n${body}`);

const fiscalPrinter: Listener = {
  samples: [
    inHttp('<response success="true" code="" status="2"><addInfo><lastDocNum>0012</lastDocNum></addInfo></response>'),
    inHttp('4\r\n99DIT000001\r\n00120003\r\n24-12-26 19:00\r\n2,12350 # totale\r\n'),
    utf8('HTTP/1.1 200 OK\r\nTransfer-Encoding: chunked\r\n\r\n4\r\n{"a"\r\n3\r\n:1}\r\n0\r\n\r\n'),
    utf8('HTTP/1.0 200 OK\r\n\r\n<response success="false" code="EPTR_REC_EMPTY" status="18" />'),
  ],
  meet() {
    const reader = new ResponseReader(MAX_ANSWER_BYTES);
    const read = (response: ReturnType<ResponseReader['end']>) => void (response && readAnswers(textOf(response.body)));
    return { hear: (bytes) => read(reader.push(bytes)), end: () => read(reader.end()) };
  },
};

const builtInPrinter: Listener = {
  samples: [buildSerialFrame(0, '1015OK'), buildSerialFrame(0, 'ERR01'), utf8('ERR12')],
  async meet() {
    const heard: Uint8Array[] = [];
    const read = async () => heard.shift() ?? new Uint8Array(0);
    const line = new CommandLine({ open: async () => {}, write: async () => {}, close: async () => {}, read });
    return {
      async hear(bytes) {
        // What lies there from before is no answer.
        heard.push(new Uint8Array(0), bytes);
        await line.send('1015', { timeoutMs: 1 }).catch(() => {});
      },
    };
  },
};

const broker: Listener = {
  samples: [
    utf8('{"commandId":"c","type":"fetch_receipts"}'),
    utf8('{"commandId":"c","kind":"reprint_receipt","paymentIds":["p"]}'),
    utf8('{"clientRequestId":"r"}'),
  ],
  async meet() {
    let on: MqttEvents | null = null;
    const service = createIotHubService((_target, events) => {
      on = events;
      return {
        isConnected: () => true,
        subscribe: async () => {},
        unsubscribe() {},
        publish: async () => {},
        end() {},
      };
    });
    const access = { endpoint: 'broker.test', authorizerName: 'a', clientId: 'c', token: 't' };
    const connected = service.connect(access as Parameters<typeof service.connect>[0], { onClose() {}, onError() {} });
    on!.connected();
    await connected;
    for (const read of [parseHubCommand, parseTerminalCommand, publishCloudOutcome]) await service.subscribe('t', read);
    return { hear: (bytes) => on!.received('t', textOf(bytes)) };
  },
};

const phone: Listener = {
  // Bluetooth takes it in pieces.
  chunkBytes: 1024,
  samples: [
    '+CIND: ("service",(0,1)),("call",(0,1)),("callsetup",(0-3))',
    '+CLIP: "347",129,,,"Giulia"',
    '+CIEV: 2,1',
  ].map((line) => utf8(`\r\n${line}\r\n\r\nOK\r\n`)),
  async meet() {
    let pipe = { received: (_bytes: Uint8Array): void => {}, closed(): void {} };
    const linked = linkToPhone(
      async (_address, on) => {
        pipe = on;
        return { write() {}, close: async () => {} };
      },
      '',
      { indicator() {}, calling() {}, lost() {} },
    ).catch(() => {});
    return {
      hear: (bytes) => pipe.received(bytes),
      end() {
        pipe.closed();
        return linked;
      },
    };
  },
};

/** The most that a QR code holds. */
const MAX_CODE_CHARS = 4296;

const camera: Listener = {
  samples: [utf8('{"anag":{"piva":"01234567890","denom":"Bar Sport","domFisc":{"ind":"Via Roma, 12"}},"SDI":{}}')],
  meet: () => ({
    hear(bytes) {
      const code = textOf(bytes).slice(0, MAX_CODE_CHARS);
      parseInvoicingQr(code);
      parseWebViewMessage(code);
    },
  }),
};

export const LISTENERS: Record<string, () => Promise<Listener> | Listener> = {
  motherTill,
  handheld,
  cardTerminal: () => cardTerminal,
  fiscalPrinter: () => fiscalPrinter,
  builtInPrinter: () => builtInPrinter,
  broker: () => broker,
  phone: () => phone,
  camera: () => camera,
};
