import type { LanDiscovery, LanPlace, LanService } from '../discovery/discovery';
import type { NfcTag } from '../nfc/nfc';
import type { CallerEvents, ListenTcp, OpenTcp, TcpEvents, TcpServerEvents, TcpSocket, TcpTarget } from './tcp';

/** Where the page's door stands, on the address that the page came from. */
export const DOOR_PATH = '/devices/door';

/** What a page can ask of the door. Each question has a line of its own, which begins with it. */
export interface DoorQuestions {
  /** From then on binary messages are bytes, both ways. */
  connect: TcpTarget;
  listen: { port: number };
  /** Somebody who has connected to where the page listens. Then as `connect`. */
  take: { caller: string };
  /** For as long as the line is open. */
  publish: { service: LanService; port: number };
  resolve: { service: LanService; limitMs: number };
  localIpv4: object;
  hasNfc: object;
  /** For as long as the line is open. */
  watchTags: object;
  writeTag: { serial: string; url: string; lock: boolean };
}

/** Said instead of bytes when the page has nothing more to send. */
export const END = 'end';

/** What the door says besides bytes. The line ends when there is nothing more to say. */
export type DoorNews =
  | { news: 'connected' }
  | { news: 'written'; error?: string }
  | { news: 'stranger'; certificate: string }
  | { news: 'failed'; error: string }
  | { news: 'listening'; port: number }
  | { news: 'called'; caller: string }
  | { news: 'tag'; tag: NfcTag }
  | { news: 'answer'; answer: LanPlace | string | boolean | null };

export interface Door {
  key: string;
  openLine(): WebSocket;
}

type Hearing = { [News in DoorNews['news']]?: (news: Extract<DoorNews, { news: News }>) => void } & {
  bytes?(bytes: Uint8Array): void;
  closed?(): void;
};

const NO_DOOR = 'la porta di rete della cassa non risponde';

export function ask<Ask extends keyof DoorQuestions>(
  { key, openLine }: Door,
  question: Ask,
  details: DoorQuestions[Ask],
  on: Hearing,
): WebSocket {
  const line = openLine();
  line.binaryType = 'arraybuffer';
  line.onopen = () => line.send(JSON.stringify({ key, ask: question, ...details }));
  line.onmessage = ({ data }: MessageEvent<string | ArrayBuffer>) => {
    if (typeof data !== 'string') return on.bytes?.(new Uint8Array(data));
    const news = JSON.parse(data) as DoorNews;
    (on[news.news] as ((news: DoorNews) => void) | undefined)?.(news);
  };
  line.onerror = () => on.failed?.({ news: 'failed', error: NO_DOOR });
  line.onclose = () => on.closed?.();
  return line;
}

/** TCP for a page, which can open none itself: the door opens the connection and passes everything on. */
export const tcpThroughDoor =
  (door: Door): OpenTcp =>
  (target, on) =>
    carry(door, 'connect', target, on);

export const listenThroughDoor =
  (door: Door): ListenTcp =>
  (port, on) => {
    let isOver = false;
    const fail = (error: string) => {
      if (isOver) return;
      isOver = true;
      on.failed(new Error(error));
    };
    let tellClosed = () => {};
    const closed = new Promise<void>((resolve) => void (tellClosed = resolve));
    const line = ask(
      door,
      'listen',
      { port },
      {
        listening: (news) => on.listening?.(news.port),
        called: ({ caller }) => take(door, caller, on),
        failed: ({ error }) => fail(error),
        closed() {
          fail(NO_DOOR);
          tellClosed();
        },
      },
    );
    return {
      close() {
        isOver = true;
        line.close();
        return closed;
      },
    };
  };

function take(door: Door, caller: string, { accepted }: TcpServerEvents): void {
  let hearing: CallerEvents | null = null;
  carry(
    door,
    'take',
    { caller },
    {
      connected: (socket) => void (hearing = accepted(socket)),
      received: (bytes) => hearing?.received?.(bytes),
      failed: (error) => hearing?.failed(error),
      closed: () => hearing?.closed(),
    },
  );
}

/** A line that has become a connection. */
function carry<Ask extends 'connect' | 'take'>(
  door: Door,
  question: Ask,
  details: DoorQuestions[Ask],
  on: TcpEvents,
): TcpSocket {
  const waiting: ((error: Error | null) => void)[] = [];
  const socket: TcpSocket = {
    write(bytes, written) {
      waiting.push(written);
      line.send(bytes as Uint8Array<ArrayBuffer>);
    },
    end: () => line.send(END),
    destroy: () => line.close(),
  };
  const line = ask(door, question, details, {
    connected: () => on.connected(socket),
    written: ({ error }) => waiting.shift()?.(error === undefined ? null : new Error(error)),
    bytes: (bytes) => on.received?.(bytes),
    stranger: ({ certificate }) => on.stranger?.(certificate),
    failed: ({ error }) => on.failed(new Error(error)),
    closed: () => on.closed(),
  });
  return socket;
}

/** For a question that has one answer. */
export const answerTo = <Ask extends keyof DoorQuestions, Answer>(
  door: Door,
  question: Ask,
  details: DoorQuestions[Ask],
): Promise<Answer> =>
  new Promise((resolve, reject) => {
    ask(door, question, details, {
      answer: ({ answer }) => resolve(answer as Answer),
      failed: ({ error }) => reject(new Error(error)),
      closed: () => reject(new Error(NO_DOOR)),
    });
  });

/** The door knows the other pages as devices of one network. */
export function discoveryThroughDoor(door: Door): LanDiscovery {
  let publication: WebSocket | null = null;

  return {
    publish: async (service, port) => void (publication = ask(door, 'publish', { service, port }, {})),
    async unpublish() {
      const line = publication;
      publication = null;
      if (!line || line.readyState === line.CLOSED) return;
      // The door would take the next publication for this one.
      await new Promise((closed) => {
        line.addEventListener('close', closed);
        line.close();
      });
    },
    resolve: (service, limitMs) => answerTo<'resolve', LanPlace | null>(door, 'resolve', { service, limitMs }),
    localIpv4: () => answerTo<'localIpv4', string | null>(door, 'localIpv4', {}),
  };
}
