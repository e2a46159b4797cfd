/*
 * Walks through the send-to-kitchen dialogs at each size and back out again, then clicks the send
 * button twice at growing gaps. The first part must end with the dialogs closed, because the
 * second measures the button's place on the bare page.
 */
import { open, SIZES } from './drive';
for (const [name, size] of Object.entries(SIZES)) {
  const { page, shot, close } = await open('', size as never);
  await page.getByRole('button', { name: 'Manda in cucina' }).click();
  await page.waitForTimeout(400);
  await shot(`send-${name}`);
  await page.getByRole('button', { name: 'Invia e ristampa tutto' }).click();
  await page.waitForTimeout(400);
  await shot(`sheets-${name}`);
  await page.getByRole('button', { name: 'Indietro' }).click();
  await page.waitForTimeout(200);
  await page.getByRole('button', { name: 'Annulla' }).click();
  await page.waitForTimeout(400);
  // double taps on send
  await page.evaluate(() => {
    const p = (window as any).page;
    (window as any).sent = [];
  });
  const b = (await page.getByRole('button', { name: 'Manda in cucina' }).boundingBox())!;
  // Both clicks hit the same point, so the second lands on whatever the first has put there. The
  // count of 'new' items and of the two dialog texts tells what the pair set off.
  for (const gap of [30, 80, 150, 220, 300]) {
    await page.mouse.click(b.x + 20, b.y + 20);
    await page.waitForTimeout(gap);
    await page.mouse.click(b.x + 20, b.y + 20);
    await page.waitForTimeout(400);
    console.log(
      name,
      gap,
      await page.evaluate(
        () => (window as any).page.state.snapshot.items.filter((i: any) => i.status === 'new').length,
      ),
      await page.getByText('Un foglio o due?').count(),
      await page.getByText('Invia ordine').count(),
    );
    const cancel = page.getByRole('button', { name: 'Annulla' });
    // Clicking without the count would wait for a button that may not be there.
    if (await cancel.count()) await cancel.click();
    await page.waitForTimeout(400);
  }
  await close();
}
