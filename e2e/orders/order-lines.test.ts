import { expect } from 'vitest';
import { Waiter } from '../evening/waiter';
import { it } from '../till-page';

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
    // The menu that is drawn ahead has them too.
    const line = till.page.getByText(dish, { exact: true }).filter({ visible: true }).first();
    const { y, height } = (await line.boundingBox())!;
    return [20, y + height / 2] as const;
  };
  // The list still scrolls to the line that came last: a hover waits until it has stopped.
  await till.button(/^1 ?Panissa fritta/).hover();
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

it('holds the lines still under the thumb while a colleague adds to the order', async ({ openTill }) => {
  const till = await openTill(360, 740);
  const bar = await openTill(1280, 800, 'cassa-2');
  const [waiter, barman] = [new Waiter(till), new Waiter(bar)];
  await Promise.all([till.start(), bar.signIn('marta')]);
  await bar.chooseTill('Cassa bar');
  await waiter.seat({ table: '1', guests: 2, rounds: [], discount: null, parts: 1, first: null });
  await waiter.tap(...STARTERS.map((dish) => new RegExp(`^${dish}`)));
  await barman.goTo('1');
  await barman.reads(1, STARTERS.at(-1)!);

  await till.button(/^1 ?Acciughe ripiene/).click();
  const { x, y, width, height } = (await till.button('Un pezzo in più').boundingBox())!;
  await barman.tap(/^Vitello tonnato/);
  await till.text('92,00').waitFor();
  // As long as a list takes to scroll.
  await till.page.waitForTimeout(500);
  await till.page.mouse.click(x + width / 2, y + height / 2);
  await barman.reads(2, 'Acciughe ripiene');
});
