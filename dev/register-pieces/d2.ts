/*
 * Exercises a selected order row: quick plus taps, splitting one off, dragging by the handle and
 * pressing the handle without moving. Shots b1 to b5 and the 'said' text record the outcome. Each
 * part works on the order as the previous part left it.
 */
import { open } from './drive';
const { page, shot, close } = await open('');
const row = (name: string) => page.getByText(name).last();
await row('Tiramisù').click();
await page.waitForTimeout(200);
await shot('b1');
// fast taps
const plus = page.getByRole('button', { name: 'Un pezzo in più', exact: true });
for (let i = 0; i < 5; i++) await plus.click({ delay: 5, noWaitAfter: true });
await page.waitForTimeout(200);
await shot('b2');
await page.getByRole('button', { name: 'Separa una', exact: true }).click();
console.log(await page.getByTestId('said').innerText());
await row('Tiramisù').click();
await page.waitForTimeout(100);
// drag
const grip = page.locator('[style*="touch-action: none"]').last();
const box = (await grip.boundingBox())!;
console.log(box);
await page.mouse.move(box.x + 10, box.y + 20);
await page.mouse.down();
// The button is held for 200 ms before moving, so the drag starts from a settled press.
await page.waitForTimeout(200);
await page.mouse.move(box.x + 10, box.y - 60, { steps: 6 });
await page.waitForTimeout(100);
await shot('b3');
// Stays near the top edge with the button still down, so b4 shows the held drag and b5 the drop.
await page.mouse.move(box.x + 10, 20, { steps: 10 });
await page.waitForTimeout(600);
await shot('b4');
await page.mouse.up();
await page.waitForTimeout(300);
await shot('b5');
console.log(await page.getByTestId('said').innerText());
// tap on the handle
const grip2 = page.locator('[style*="touch-action: none"]').nth(6);
const b2 = (await grip2.boundingBox())!;
// A short press, then a long one. The second starts from the selection the first left, so read the
// two counts together.
for (const ms of [50, 300]) {
  await page.mouse.move(b2.x + 10, b2.y + 20);
  await page.mouse.down();
  await page.waitForTimeout(ms);
  await page.mouse.up();
  await page.waitForTimeout(200);
  console.log(ms, await page.locator('[aria-pressed=true]').count());
}
await close();
