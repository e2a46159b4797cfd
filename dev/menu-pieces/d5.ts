import { profile } from '../register-pieces/prof';
import { open } from './drive';
const { page, close } = await open(process.argv[3] ?? '', { width: 1280, height: 800 });
const box = async (name: RegExp, n = 0) => (await page.getByRole('button', { name }).nth(n).boundingBox())!;
const cat = /^(Pizze|Secondi|Contorni|Dolci|Vini rossi)$/;
const what = process.argv[2];
const spots =
  what === 'category' ? [await box(cat, 0), await box(cat, 1)] : [await box(/^Margherita/), await box(/^Margherita/)];
const tap = async (n: number) => {
  const b = spots[n]!;
  await page.mouse.click(b.x + 20, b.y + 10);
  await page.waitForTimeout(400);
};
for (let i = 0; i < 8; i++) await tap(i % 2);
await profile(
  page,
  async () => {
    for (let i = 0; i < 10; i++) await tap(i % 2);
  },
  45,
);
await close();
