import type { OpenTcp, TcpSocket, TcpTarget } from './tcp';

/** Where the page's door stands, on the address that the page came from. */
export const DOOR_PATH = '/devices/door';

/** A line to the door carries one connection. It begins with this; then every binary message holds bytes to send. */
export interface DoorOpening extends TcpTarget {
  key: string;
}

/** Said instead of bytes when the page has nothing more to send. */
export const END = 'end';

/** What the door says of the connection; binary messages are bytes received, and it ends when the connection does. */
export type DoorNews = { news: 'connected' } | { news: 'written'; error?: string } | { news: 'failed'; error: string };

/** TCP for a page, which can open none itself: the door opens the connection and passes everything on. */
export const tcpThroughDoor =
  (key: string, openLine: () => WebSocket): OpenTcp =>
  (target, on) => {
    const line = openLine();
    line.binaryType = 'arraybuffer';
    const waiting: ((error: Error | null) => void)[] = [];
    const socket: TcpSocket = {
      write(bytes, written) {
        waiting.push(written);
        line.send(bytes as Uint8Array<ArrayBuffer>);
      },
      end: () => line.send(END),
      destroy: () => line.close(),
    };
    const hear: { [News in DoorNews['news']]: (news: Extract<DoorNews, { news: News }>) => void } = {
      connected: () => on.connected(socket),
      written: ({ error }) => waiting.shift()?.(error === undefined ? null : new Error(error)),
      failed: ({ error }) => on.failed(new Error(error)),
    };
    line.onopen = () => line.send(JSON.stringify({ key, ...target } satisfies DoorOpening));
    line.onmessage = ({ data }: MessageEvent<string | ArrayBuffer>) => {
      if (typeof data !== 'string') return on.received?.(new Uint8Array(data));
      const news = JSON.parse(data) as DoorNews;
      (hear[news.news] as (news: DoorNews) => void)(news);
    };
    line.onerror = () => on.failed(new Error('la porta di rete della cassa non risponde'));
    line.onclose = () => on.closed();
    return socket;
  };
