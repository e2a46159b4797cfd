import type { Locator, Page } from 'playwright-core';
interface On {
  page: Page;
  name: string;
  shot(what: string): Promise<unknown>;
  button(label: string | RegExp): Locator;
}
export async function journey({ page, name, shot, button }: On) {
  const touch = name !== 'till';
  const press = async (l: Locator, times = 1) => {
    const b = (await l.boundingBox())!;
    const [x, y] = [b.x + b.width / 2, b.y + b.height / 2];
    for (let i = 0; i < times; i++) await (touch ? page.touchscreen.tap(x, y) : page.mouse.click(x, y));
  };
  const lines = async () =>
    (await page.getByRole('button', { name: /€/ }).filter({ visible: true }).allInnerTexts())
      .filter((t) => /^\d/.test(t))
      .join(' | ')
      .replace(/\n/g, ' ');
  await press(button(/^Acciughe ripiene/), 3);
  await press(button(/^Polpo e patate/));
  await page.waitForTimeout(300);
  console.log(name, 'tapped:', await lines());
  await shot('2-lines');
  // select the last line; on a phone the keypad comes
  await press(
    page
      .getByRole('button', { name: /Polpo e patate/ })
      .filter({ visible: true })
      [name === 'till' ? 'last' : 'first'](),
  );
  await page.waitForTimeout(300);
  await shot('3-selected');
  await press(button('Quantità'));
  await page.waitForTimeout(100);
  await press(button('4'));
  await press(button('Conferma'), 2);
  await page.waitForTimeout(400);
  console.log(name, 'x4:', await lines());
  await shot('4-quantity');
  await press(button('Manda in cucina'), 2);
  await page.waitForTimeout(600);
  console.log(name, 'double send:', await lines());
  await shot('5-send');
  await button('Invia e stampa').click();
  await page.waitForTimeout(600);
  console.log(name, 'sent:', await lines());
  await shot('6-sent');
  if (touch) {
    await press(
      button('Categorie')
        .or(page.getByRole('tab', { name: 'Categorie' }))
        .last(),
    );
    await page.waitForTimeout(200);
  }
  // a mode from the menu tab
  await button('Sconto %').scrollIntoViewIfNeeded();
  await page.waitForTimeout(100);
  await press(button('Sconto %'));
  await page.waitForTimeout(300);
  await shot('7-percent');
  await press(button('1'));
  await press(button('0'));
  await press(button('Conferma'));
  await page.waitForTimeout(400);
  console.log(name, 'discount:', await lines());
  await shot('8-discount');
  await press(button('Contanti'));
  await page.waitForTimeout(700);
  await shot('9-cash');
}
