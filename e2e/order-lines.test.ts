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

  const handleOf = async (dish: string) => {
    const { y, height } = (await till.page.getByText(dish, { exact: true }).first().boundingBox())!;
    return [20, y + height / 2] as const;
  };
  // Between two taps on a line the stepper comes up, with its bin right there.
  await mouse.dblclick(...(await handleOf('Torta pasqualina')), { delay: 70 });

  // Held at the upper edge, the last line gets to where it could not be seen from.
  const [x, y] = await handleOf('Panissa fritta');
  await mouse.move(x, y);
  await mouse.down();
  await till.page.waitForTimeout(200);
  await mouse.move(x, y - 100, { steps: 5 });
  await mouse.move(x, 0, { steps: 5 });
  await till.page.waitForTimeout(500);
  await mouse.up();
  await expect.poll(sent).toEqual([inOrder.at(-1), ...inOrder.slice(0, -1)]);
});
