import { profile } from '../register-pieces/prof';
import { open } from './drive';
const { page, close } = await open(process.argv[2] ?? '', { width: 1280, height: 800 });
const tap = async (n: number) => {
  const b = (await page
    .getByRole('button', { name: /^(Pizze|Secondi|Contorni|Dolci|Vini rossi)$/ })
    .nth(n)
    .boundingBox())!;
  await page.mouse.click(b.x + 20, b.y + 10);
  await page.waitForTimeout(600);
};
for (let i = 0; i < 8; i++) await tap(i % 2);
await profile(
  page,
  async () => {
    for (let i = 0; i < 10; i++) await tap(i % 2);
  },
  60,
);
await close();
