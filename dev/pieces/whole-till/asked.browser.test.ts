import { afterAll, beforeAll, beforeEach, expect, inject, it } from 'vitest';
import { TillPage } from '../../../e2e/till-page';
import { registerLayoutsOf } from '../../cloud/demo/register-layout';
import { startWorld, type World } from '../../world';
import { ASKED } from './asked';
import type { Host } from './page';

declare const host: Host;

const HOLD = { delay: 800 };
/** By then nothing that came up by a tap of one's own holds back the next. */
const SEEN_MS = 400;
/** Answers that the cloud gave before. */
const ON_THEIR_WAY_MS = 2000;

let world: World;
let till: TillPage;
beforeAll(async () => {
  world = await startWorld({ page: inject('pieces') });
  // It has a button for everything. A long press on the pre-bill gives up the order.
  for (const layout of registerLayoutsOf('porto')) {
    const layoutJson = layout.layoutJson.replace('"prebill"', '"prebill","prebillMode":"combined"');
    world.cloud.state.registerLayouts.put({ ...layout, layoutJson });
  }
  till = await TillPage.open(world.tillAddress.replace('/#', '/whole-till#'));
  await till.start();
  await till.page.waitForFunction(() => host.isReady());
  // From here on others are heard of only when a test says so.
  till.network = 'busy';
  await till.page.waitForTimeout(ON_THEIR_WAY_MS);
  till.page.setDefaultTimeout(10_000);
});
// Nothing that one question left behind stands before the next.
beforeEach(async () => {
  await till.page.reload();
  await till.page.waitForFunction(() => host.isReady());
});
afterAll(async () => {
  await till?.close();
  await world?.stop();
});

const done = () => till.page.evaluate(() => host.done());

it.each(ASKED)('$window: nobody says yes to what they have not seen', async (asked) => {
  const { table = 'porto-tavolo-1', at, open, type, meanwhile, answer, says } = asked;
  await till.page.evaluate((where) => host.serve(where, 'Polpo e patate', 'Acciughe ripiene'), table);
  await till.button('Manda in cucina').waitFor();
  if (at) await till.page.evaluate((place) => host.goTo(place), at);
  for (const name of open) {
    const isHeld = typeof name === 'string' && name.startsWith('hold ');
    await till.button(isHeld ? name.slice('hold '.length) : name).click(isHeld ? HOLD : undefined);
  }
  if (type) await till.page.getByLabel(type[0]).last().fill(type[1]);
  const { x, y, width, height } = (await till.button(answer).boundingBox())!;
  await till.page.waitForTimeout(SEEN_MS);

  const before = await done();
  await till.page.evaluate(meanwhile);
  await till.page.mouse.click(x + width / 2, y + height / 2);
  await till.text(says).waitFor();
  expect(await done()).toEqual(before);
});
