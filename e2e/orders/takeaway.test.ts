import { expect } from 'vitest';
import { askAs } from '../../dev/cloud/ask-as';
import { PlaceOnlineOrderDocument, SetFulfillmentStateDocument } from '../../dev/cloud/orders/online/guests-at-home';
import { Waiter } from '../evening/waiter';
import { it } from '../till-page';

it('brings dinner to a regular, and keeps the fee when a note for the courier is corrected', async ({
  openTill,
  world,
}) => {
  const { orders, orderLines } = world.cloud.state;
  const house = askAs(world.cloud, 'marta');
  const till = await openTill();
  await till.start();
  const waiter = new Waiter(till);
  await waiter.tap('Apri il menu', 'Domicilio');
  await till.text('Nessun domicilio aperto.').waitFor();
  await waiter.tap('Nuovo domicilio');
  await waiter.order([{ dish: 'Margherita', count: 2, choice: null }]);
  await waiter.tap('Tocca per compilare');
  await till.page.getByLabel('Cliente', { exact: true }).fill('Bruzzone');
  await waiter.tap(/^Andrea Bruzzone/);
  await waiter.tap(/^Corso Italia 40/);
  await till.text('Zona Foce e Albaro · consegna €3,50 · minimo €15,00').waitFor();
  await waiter.tap('Salva');
  await till.text('Consegna · Corso Italia 40 · Foce e Albaro').waitFor();
  await waiter.tap('Manda in cucina', 'Invia e stampa');
  await waiter.tap('Apri il menu', 'Domicilio');
  await till.text('1 di 1 ordine · € 20,10').waitFor();

  const guest = { customerName: 'Sofia Grasso', customerPhone: '3489990101', street: 'Via Garibaldi', city: 'Genova' };
  const dinner = {
    postalCode: '16123',
    productIds: ['panissa-fritta'],
    isPaid: true,
    scheduledAt: new Date().toISOString(),
  };
  const input = { locationId: 'porto', channel: 'delivery', ...guest, ...dinner };
  expect(house(PlaceOnlineOrderDocument, { input }).refusal).toBeUndefined();
  await till.button('Sofia Grasso').waitFor();

  const phone = await openTill(390, 800);
  await phone.signIn('marta');
  await phone.chooseTill('Cassa bar');
  const rider = new Waiter(phone);
  await rider.tap('Apri il menu', 'Domicilio');
  await phone.button('Andrea Bruzzone').waitFor();
  await rider.tap('Andrea Bruzzone');
  await phone.text('Consegna · Corso Italia 40').waitFor();
  phone.network = 'off';
  await rider.tap(/^Consegna · Corso Italia 40/);
  await phone.page.getByLabel('Note per il corriere').fill('Terzo piano');
  await rider.tap('Salva');
  phone.network = 'on';
  const [order] = orders.where('customerId', 'cliente-4');
  await expect.poll(() => orders.get(order!.id)?.deliveryNotes).toBe('Terzo piano');
  expect(orderLines.where('orderId', order!.id).filter(({ type }) => type === 'delivery_fee')).toMatchObject([
    { status: 'new', unitPriceCents: 350 },
  ]);

  house(SetFulfillmentStateDocument, { input: { orderId: order!.id, locationId: 'porto', state: 'out' } });
  await rider.tap('Indietro');
  await phone.text('In consegna 1').waitFor();
});

it('takes the money for a dinner that is cooked later, and warns whoever would close it before', async ({
  openTill,
  world,
}) => {
  const house = askAs(world.cloud, 'marta');
  const guest = { customerName: 'Sofia Grasso', customerPhone: '3489990101', productIds: ['panissa-fritta'] };
  const scheduledAt = new Date(world.cloud.clock.now() + 3 * 3_600_000).toISOString();
  const input = { ...guest, locationId: 'porto', channel: 'takeaway', isPaid: false, scheduledAt };
  const { id } = house(PlaceOnlineOrderDocument, { input }).data!.placeOnlineOrder;
  const till = await openTill();
  await till.start();
  const waiter = new Waiter(till);
  await waiter.tap('Apri il menu', 'Asporto');
  // Late in the evening it is for tomorrow.
  const day = till.page.getByRole('tab', { name: /^Domani 1/ });
  await till.button('Sofia Grasso').or(day).first().waitFor();
  if (await day.isVisible()) await day.click();
  await waiter.tap('Sofia Grasso', 'Contanti');
  await till.text('Pagato').waitFor();
  await waiter.tap('Sofia Grasso', 'Contanti');
  await till.text(/non lo prepara nessuno/).waitFor();
  expect(world.cloud.state.orders.get(id)?.status).toBe('open');
});

it('calls a takeaway by the name that was typed where customers are looked for', async ({ openTill, world }) => {
  const till = await openTill();
  await till.start();
  const waiter = new Waiter(till);
  await waiter.tap('Apri il menu', 'Asporto', 'Nuovo asporto', 'Tocca per compilare');
  const search = till.page.getByLabel('Cliente', { exact: true });
  await search.fill('Ugo');
  // Not him after all: what is gone from the search names nobody.
  await waiter.tap('Nuovo cliente «Ugo»', 'Annulla', 'Salva');
  await waiter.tap('Tocca per compilare');
  await search.fill('Giulia');
  await waiter.tap('Salva');
  await till.text(/Giulia/).waitFor();
  const names = () => world.cloud.state.orders.where('channel', 'takeaway').map((order) => order.customerName);
  await expect.poll(names).toEqual(['Giulia']);

  await waiter.order([{ dish: 'Margherita', count: 1, choice: null }]);
  await waiter.tap('Manda in cucina', 'Invia e stampa');
  await waiter.tap('Apri il menu', 'Asporto', 'Giulia', /Giulia/);
  await till.page.getByLabel("Nome (sull'ordine)").fill('Giulia Costa');
  await waiter.tap('Salva');
  await till.text(/^La comanda in cucina dice ancora/).waitFor();
});
