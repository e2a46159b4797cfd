import type { IncomingMessage, ServerResponse } from 'node:http';
import type { FoundDevice } from '../../../src/platform/hands-free/hands-free';
import { PHONES_PATH } from '../../../src/platform/hands-free/pipe-over-tcp';
import { sendDeskPage } from '../../web/desk-page';
import { startPhone } from './phone';
import { drawPhone, PHONES_PAGE } from './phones-page';

/** The phones in reach of the till: the restaurant's own, which is paired with it, and that of a waitress. */
export async function startPhonesOnDesk() {
  const house = await startPhone({ name: 'Telefono del locale' });
  const waitress = await startPhone({ name: 'Telefono di Sara', numbering: 'others' });
  const phones = [house, waitress];
  const found = (): FoundDevice[] =>
    phones.map(({ name, address }) => ({ name, address, bonded: address === house.address }));

  return {
    house,
    waitress,
    /** Tells the till's page which phones there are, and serves the page on which they are made to ring. */
    answer({ url = '/' }: IncomingMessage, response: ServerResponse): boolean {
      const [path = '', query] = url.split('?');
      if (path === PHONES_PATH) {
        response.writeHead(200, { 'Content-Type': 'application/json' }).end(JSON.stringify(found()));
        return true;
      }
      if (path !== PHONES_PAGE) return false;
      const asked = new URLSearchParams(query);
      const phone = phones[Number(asked.get('phone') ?? -1)];
      if (phone) {
        const number = asked.get('number');
        if (number !== null) phone.ring({ number, name: asked.get('name') ?? '' });
        else if (asked.has('answer')) phone.answer();
        else phone.hangUp();
        response.writeHead(303, { Location: PHONES_PAGE }).end();
      } else sendDeskPage(response, { title: 'Telefoni', body: phones.map(drawPhone) });
      return true;
    },
    stop: async () => void (await Promise.all(phones.map((phone) => phone.stop()))),
  };
}
