import type { WebSocket } from 'ws';
import { END, type DoorNews } from '../../../src/platform/tcp/door';
import type { TcpSocket } from '../../../src/platform/tcp/tcp';

/** Whoever has gone hears nothing. */
export const tellerOf = (page: WebSocket) => (news: DoorNews) => page.send(JSON.stringify(news), () => {});

/** From now on the page's line is this connection. */
export function carryOn(page: WebSocket, device: TcpSocket): void {
  const tell = tellerOf(page);
  page.on('message', (data, isBinary) => {
    if (isBinary) device.write(data as Buffer, (error) => tell({ news: 'written', error: error?.message }));
    else if (String(data) === END) device.end();
  });
  page.on('close', () => device.destroy());
}
