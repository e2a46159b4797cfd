import { open } from './drive';
const phone = { width: 360, height: 740 },
  portrait = { width: 800, height: 1280 },
  wide = { width: 1280, height: 800 };
const button = (page: any, name: string | RegExp, n = 0) =>
  page.getByRole('button', { name, exact: typeof name === 'string' }).nth(n);
{
  const { page, shot, close } = await open('?style=filled&scale=XL&columns=3', wide);
  await shot('filled');
  await close();
}
{
  const { shot, close } = await open('?locked&categories=1&products=5&columns=4', wide);
  await shot('locked');
  await close();
}
{
  const { shot, close } = await open('?nomenu', phone);
  await shot('nomenu');
  await close();
}
for (const [name, size] of Object.entries({ phone, wide })) {
  const { page, shot, close } = await open('?show=courses', size);
  for (const c of ['Antipasti', 'Primi', 'Secondi']) {
    const b = name === 'phone' ? button(page, c) : button(page, c);
    await b.click();
    await page.waitForTimeout(100);
  }
  await button(page, /^Caffè$|^Caffè €/).click();
  await shot(`${name}-courses`);
  await button(page, 'Segue').click();
  await page.waitForTimeout(400);
  await shot(`${name}-segue`);
  await button(page, 'Chiudi').click();
  await page.waitForTimeout(400);
  const b = await button(page, /^Secondi/).boundingBox();
  await page.mouse.move(b.x + 20, b.y + 10);
  await page.mouse.down();
  await page.waitForTimeout(700);
  await page.mouse.up();
  await page.waitForTimeout(400);
  await shot(`${name}-actions`);
  await button(page, 'Annulla').click();
  await page.waitForTimeout(400);
  await button(page, 'Riga').click();
  await page.waitForTimeout(400);
  await button(page, 'Media').click();
  await button(page, 'Aggiungi Maionese').click();
  await button(page, 'Aggiungi Maionese').click();
  await button(page, 'Aggiungi Crème fraîche').click();
  await button(page, 'Senza Mozzarella di bufala').click();
  await button(page, 'Un pezzo in più').click();
  await page.waitForTimeout(300);
  await shot(`${name}-existing`);
  await button(page, 'Aggiungi Maionese').click();
  await page.waitForTimeout(400);
  await shot(`${name}-full`);
  await button(page, 'Ho capito').click();
  await page.waitForTimeout(300);
  await button(page, /^Salva/).click();
  await page.waitForTimeout(400);
  await shot(`${name}-correction`);
  await close();
}
