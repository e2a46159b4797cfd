import { it } from './till-page';
const S = '/tmp/reg/shots/';
for (const [name, w, h, w2, h2] of [['wide', 1280, 800, 800, 1280], ['narrow', 800, 1280, 1280, 800], ['phone', 412, 915, 915, 412]] as const)
it('rotation configured ' + name, async ({ openTill, world }) => {
  const { registerLayouts } = world.cloud.state as any;
  const own = [...registerLayouts][0];
  registerLayouts.put({ ...own, id: 'porto-layout', locationId: 'porto' });
  const till = await openTill(w, h);
  await till.start();
  await till.button('Vai al banco').click();
  await till.page.waitForTimeout(800);
  await till.page.screenshot({ path: S + name + 'c0.png' });
  const tab = till.page.getByRole('tab', { name: 'Menu' });
  if (await tab.isVisible()) await tab.click();
  await till.button(/^Polpo e patate/).click({ delay: 700 });
  await till.page.waitForTimeout(800);
  await till.page.getByLabel('Nome', { exact: true }).fill('Polpo CAMBIATO');
  await till.page.screenshot({ path: S + name + 'c1.png' });
  await till.page.setViewportSize({ width: w2, height: h2 });
  await till.page.waitForTimeout(1000);
  await till.page.screenshot({ path: S + name + 'c2.png' });
});
