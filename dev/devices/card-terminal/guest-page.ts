import { createServer } from 'node:http';
import { listen } from '../listen';
import type { GuestAct } from './plan';

/** A card terminal as the guest stands before it. */
export interface GuestDesk {
  name: string;
  /** What it asks the guest for. */
  waiting(): { amountCents: number; text: string } | null;
  act(ends: GuestAct): void;
}

const ACTS: Record<GuestAct, string> = { approved: 'Paga', declined: 'Rifiuta', canceled: 'Annulla' };

/** A page on which somebody plays the guests, where nobody has planned what they do. */
export async function startGuestPage() {
  const desks: GuestDesk[] = [];
  const server = createServer(({ method, url = '/' }, response) => {
    const [, desk, act = ''] = url.split('/');
    if (method !== 'POST') {
      response.writeHead(200, { 'Content-Type': 'text/html; charset=utf-8' }).end(pageOf(desks));
      return;
    }
    if (Object.hasOwn(ACTS, act)) desks[Number(desk)]?.act(act as GuestAct);
    response.writeHead(303, { Location: '/' }).end();
  });
  const port = await listen(server, null);
  return {
    url: `http://localhost:${port}`,
    add: (desk: GuestDesk) => void desks.push(desk),
    async stop(): Promise<void> {
      const closed = new Promise((done) => server.close(done));
      server.closeAllConnections();
      await closed;
    },
  };
}

const escaped = (text: string) => text.replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`);

const pageOf = (desks: readonly GuestDesk[]) => `<!doctype html>
<html lang="it">
  <meta http-equiv="refresh" content="1">
  <meta name="viewport" content="width=device-width">
  <title>Terminali carta</title>
  <style>
    body { font: 20px system-ui; margin: 2em; }
    button { font: inherit; padding: 0.6em 1.2em; }
    form { display: inline; }
  </style>
  ${desks.map(drawDesk).join('\n')}
</html>`;

function drawDesk({ name, waiting }: GuestDesk, index: number): string {
  const asked = waiting();
  const title = `<h2>${escaped(name)}</h2>`;
  if (!asked) return `${title}<p>Nessun importo.</p>`;
  const euro = (asked.amountCents / 100).toFixed(2).replace('.', ',');
  const buttons = Object.entries(ACTS).map(
    ([act, label]) => `<form method="post" action="/${index}/${act}"><button>${label}</button></form>`,
  );
  return `${title}<p><b>€ ${euro}</b> ${escaped(asked.text)}</p>${buttons.join('\n')}`;
}
