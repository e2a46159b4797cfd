import { expect } from 'vitest';
import { it } from './till-page';

const STARTERS = [
  'Acciughe ripiene',
  'Polpo e patate',
  'Insalata di mare',
  'Cappon magro',
  'Torta pasqualina',
  'Panissa fritta',
];

it('keeps the lines of an order under the thumb that selects and drags them', async ({ openTill, world }) => {
  const till = await openTill(360, 740);
  const { mouse } = till.page;
  await till.start();
  await till.button('Vai al banco').click();
  for (const dish of STARTERS) await till.button(new RegExp(`^${dish}`)).click();

  const sent = () =>
    [...world.cloud.state.orderLines]
      .sort((one, other) => one.sortOrder - other.sortOrder)
      .map(({ name, quantity }) => `${quantity} ${name}`);
  const inOrder = STARTERS.map((dish) => `1 ${dish}`);
  await expect.poll(sent).toEqual(inOrder);

  // The last line is always in sight. Under the second half of a double tap stands the bin, which leaves the line alone.
  const last = till.page.getByText('Panissa fritta', { exact: true }).first();
  const { y: top, height } = (await last.boundingBox())!;
  const [x, y] = [20, top + height / 2];
  await mouse.dblclick(x, y, { delay: 70 });
  await till.button('Togli Panissa fritta').waitFor();
  await till.page.waitForTimeout(500);
  await last.click();

  // Held at the upper edge, a line gets to where it could not be seen from.
  await mouse.move(x, y);
  await mouse.down();
  await till.page.waitForTimeout(200);
  await mouse.move(x, y - 100, { steps: 5 });
  await mouse.move(x, 0, { steps: 5 });
  await till.page.waitForTimeout(500);
  await mouse.up();
  await expect.poll(sent).toEqual([inOrder.at(-1), ...inOrder.slice(0, -1)]);
});
