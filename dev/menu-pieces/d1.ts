import { open } from './drive';
for (const [name, size] of Object.entries({
  phone: { width: 360, height: 740 },
  portrait: { width: 800, height: 1280 },
  wide: { width: 1280, height: 800 },
})) {
  const { shot, page, close } = await open('', size);
  await shot(`${name}-menu`);
  await page
    .getByRole('button', { name: /^Tagliatelle al ragù/ })
    .first()
    .click();
  await page.waitForTimeout(400);
  await shot(`${name}-modifiers`);
  await close();
}
