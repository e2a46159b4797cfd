import { createServer, type Socket } from 'node:net';
import { buffer } from 'node:stream/consumers';
import { listen, stopListening } from '../listen';
import { decodeEscPos } from './decode-escpos';
import { drawSheet, TERMINAL_INK } from './draw-sheet';

interface TicketPrinterOptions {
  port?: number | null;
  lineWidth?: number;
  /** Sees each sheet as it comes out, drawn for a terminal. */
  show?: (paper: string[]) => void;
}

/** "reset": the sheet comes out and the connection breaks. */
export type TicketFault = 'reset';

/** A ticket printer on a raw TCP port. */
export async function startTicketPrinter({ port = null, lineWidth = 48, show }: TicketPrinterOptions = {}) {
  const sheets: string[] = [];
  const planned: TicketFault[] = [];
  const sockets = new Set<Socket>();
  /** Without paper it listens on, loses what it is sent, and the till never hears that a sheet is out. */
  const state = { hasPaper: true, lostSends: 0 };

  async function serve(socket: Socket): Promise<void> {
    const bytes = await buffer(socket);
    if (!state.hasPaper && bytes.length > 0) return void state.lostSends++;
    for (const sheet of decodeEscPos(bytes)) {
      sheets.push(drawSheet(sheet, lineWidth).join('\n'));
      show?.(drawSheet(sheet, lineWidth, TERMINAL_INK));
    }
    if (bytes.length > 0 && planned.shift() === 'reset') socket.resetAndDestroy();
    else socket.end();
  }

  const server = createServer({ allowHalfOpen: true }, (socket) => {
    sockets.add(socket.once('close', () => sockets.delete(socket)));
    // A connection that broke brought no sheet.
    serve(socket).catch(() => socket.destroy());
  });

  return {
    port: await listen(server, port),
    /** What came out so far, drawn as text. */
    sheets,
    state,
    /** The next sheet goes wrong. */
    next: (fault: TicketFault) => void planned.push(fault),
    stop: () => stopListening(server, () => sockets.forEach((socket) => socket.destroy())),
  };
}

export type TicketPrinter = Awaited<ReturnType<typeof startTicketPrinter>>;
