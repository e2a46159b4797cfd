/*
 * Serves a page on which a person decides how waiting card payments end. Each drawing asks the
 * desks anew what they wait for, and each button posts to /index/act, which goes to the desk at
 * that index. Desks are only ever appended, so an index already drawn keeps pointing at the same
 * one.
 */
import { createServer } from 'node:http';
import { escaped, sendDeskPage } from '../../web/desk-page';
import { listen, stopListening } from '../listen';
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
      return sendDeskPage(response, { title: 'Terminali carta', body: desks.map(drawDesk), refreshSeconds: 1 });
    }
    // hasOwn keeps inherited names such as toString from passing as acts. An index without a desk
    // is ignored.
    if (Object.hasOwn(ACTS, act)) desks[Number(desk)]?.act(act as GuestAct);
    // After a 303 the browser loads the page with GET, so the refresh every second doesn't post
    // the act again.
    response.writeHead(303, { Location: '/' }).end();
  });
  const port = await listen(server, null);
  return {
    url: `http://localhost:${port}`,
    add: (desk: GuestDesk) => void desks.push(desk),
    stop: () => stopListening(server, () => server.closeAllConnections()),
  };
}

function drawDesk({ name, waiting }: GuestDesk, index: number): string {
  // Called apart from its desk, so a desk's waiting can't rely on this.
  const asked = waiting();
  const title = `<h2>${escaped(name)}</h2>`;
  if (!asked) return `${title}<p>Nessun importo.</p>`;
  const euro = (asked.amountCents / 100).toFixed(2).replace('.', ',');
  const buttons = Object.entries(ACTS).map(
    ([act, label]) => `<form method="post" action="/${index}/${act}"><button>${label}</button></form>`,
  );
  return `${title}<p><b>€ ${euro}</b> ${escaped(asked.text)}</p>${buttons.join('\n')}`;
}
