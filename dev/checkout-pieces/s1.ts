/*
 * Walks one path through the checkout at each of the three sizes and saves numbered screenshots
 * along the way. Each tap relies on the screen the one before it left.
 */
import { open, SIZES } from './drive.ts';
for (const [name, size] of Object.entries(SIZES)) {
  const c = await open('', size as never);
  await c.tap('Cassa');
  await c.shot(`${name}-1-amount`);
  await c.tap('Cifra', '1', '2', '00');
  await c.shot(`${name}-2-custom`);
  await c.tap('Parti uguali');
  await c.shot(`${name}-3-split`);
  await c.tap('Singoli piatti');
  await c.tap(/^Aggiungi Margherita/);
  await c.shot(`${name}-4-items`);
  await c.tap('Avanti');
  await c.shot(`${name}-5-document`);
  await c.page.getByLabel('Cliente', { exact: true }).fill('ros');
  // Leaves time for the delayed search to show its matches.
  await c.page.waitForTimeout(400);
  await c.shot(`${name}-6-search`);
  await c.tap(/^Rossi/);
  await c.shot(`${name}-7-customer`);
  console.log(name, await c.state());
  await c.close();
}
process.exit(0);
