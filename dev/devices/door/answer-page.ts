import { randomUUID } from 'node:crypto';
import type { WebSocket } from 'ws';
import type { JsonObject } from '../../../src/domain/json';
import { messageOf } from '../../../src/domain/message-of';
import type { LanService } from '../../../src/platform/discovery/discovery';
import type { DoorNews, DoorQuestions } from '../../../src/platform/tcp/door';
import type { LanDevice } from '../lan';
import { carryOn, tellerOf } from './page-line';
import { waitingCallers } from './waiting-callers';

/** The page is the till's own, but what it says is still only text. */
type Answer = (page: WebSocket, details: JsonObject, device: LanDevice) => void;

const serviceOf = ({ service }: JsonObject): LanService => {
  const { type, name } = service as JsonObject;
  return { type: String(type), name: String(name) };
};

/** One answer for each question that a line can begin with. */
const ANSWERS: Record<keyof DoorQuestions, Answer> = {
  connect(page, { host, port, connectTimeoutMs, certificate }, device) {
    const tell = tellerOf(page);
    const target = {
      host: String(host),
      port: Number(port),
      connectTimeoutMs: Number(connectTimeoutMs),
      ...(certificate !== undefined && { certificate: certificate === null ? null : String(certificate) }),
    };
    const socket = device.openTcp(target, {
      connected: () => tell({ news: 'connected' }),
      received: (bytes) => page.send(bytes),
      stranger: (shown) => tell({ news: 'stranger', certificate: shown }),
      failed: ({ message: error }) => tell({ news: 'failed', error }),
      closed: () => page.close(),
    });
    carryOn(page, socket);
  },

  listen(page, { port }, device) {
    const tell = tellerOf(page);
    const server = device.listenTcp(Number(port), {
      listening: (taken) => tell({ news: 'listening', port: taken }),
      accepted: (socket) => {
        const { caller, events } = waitingCallers.add(randomUUID(), socket);
        tell({ news: 'called', caller });
        return events;
      },
      failed: ({ message: error }) => {
        tell({ news: 'failed', error });
        page.close();
      },
    });
    page.on('close', () => void server.close());
  },

  take: (page, { caller }) => waitingCallers.take(String(caller), page),

  publish(page, details, { discovery }) {
    void discovery.publish(serviceOf(details), Number(details.port));
    page.on('close', () => void discovery.unpublish());
  },

  resolve: (page, details, { discovery }) =>
    answerWith(page, discovery.resolve(serviceOf(details), Number(details.limitMs))),

  localIpv4: (page, _details, { discovery }) => answerWith(page, discovery.localIpv4()),

  hasNfc: (page, _details, { tags }) => answerWith(page, Promise.resolve(tags.isOn)),

  watchTags(page, _details, { tags }) {
    const tell = tellerOf(page);
    page.on(
      'close',
      tags.watch((tag) => tell({ news: 'tag', tag })),
    );
  },

  writeTag: (page, { serial, url, lock }, { tags }) =>
    answerWith(page, tags.write(String(serial), String(url), lock === true)),
};

export function answerPage(page: WebSocket, opening: JsonObject, device: LanDevice): void {
  const answer = Object.hasOwn(ANSWERS, String(opening.ask)) && ANSWERS[opening.ask as keyof DoorQuestions];
  if (answer) answer(page, opening, device);
  else page.close();
}

async function answerWith(page: WebSocket, asked: Promise<Extract<DoorNews, { news: 'answer' }>['answer']>) {
  const tell = tellerOf(page);
  await asked.then(
    (answer) => tell({ news: 'answer', answer }),
    (error: unknown) => tell({ news: 'failed', error: messageOf(error) }),
  );
  page.close();
}
