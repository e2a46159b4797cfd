import type { Page } from 'playwright-core';
import { beforeAll, describe, expect, test } from 'vitest';
import { startPieces } from '../start-pieces';

const pieces = startPieces();

async function open(section: string, { width = 1280, height = 800, scale = 'M', sample = '' } = {}): Promise<Page> {
  const asked = new URLSearchParams({ section, scale, ...(sample && { sample }) });
  const page = await pieces.open(`ui-gallery?${asked}`, { width, height });
  await page.getByRole('button', { name: section, exact: true }).waitFor();
  return page;
}

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).first();

describe('a press', () => {
  let page: Page;
  // The page's clock stands still between the steps: on a busy machine a short press would else become a long one.
  beforeAll(async () => {
    page = await open('Touches');
    await page.clock.install();
    await page.clock.pauseAt(Date.now() + 60_000);
  });

  /** What the last presses did. */
  async function done(): Promise<string> {
    await page.clock.runFor(50);
    const log = (await page.getByTestId('log').innerText()).trim();
    await button(page, 'Azzera').click();
    return log;
  }

  test.each([
    ['Tocco', 1500, '', 'tocco'],
    ['Lungo', 100, '', 'tocco'],
    ['Lungo', 700, 'lungo', 'lungo'],
    ['Nascosto', 800, '', 'tocco'],
    ['Nascosto', 2200, 'nascosto', 'nascosto'],
    ['Spento', 50, '', ''],
    ['Dentro', 50, '', 'dentro'],
  ])('on %s held for %i ms', async (name, ms, whileHeld, inTheEnd) => {
    await button(page, name).hover();
    await page.mouse.down();
    await page.clock.runFor(ms);
    expect((await page.getByTestId('log').innerText()).trim()).toBe(whileHeld);
    await page.mouse.up();
    expect(await done()).toBe(inTheEnd);
  });

  test('shows in the very next frame', async () => {
    await button(page, 'Tocco').hover();
    const veil = await button(page, 'Tocco').evaluateHandle(({ lastElementChild }) => ({
      opacity: new Promise<string>((seen) => {
        const look = () => seen(getComputedStyle(lastElementChild!).opacity);
        addEventListener('pointerdown', () => requestAnimationFrame(() => setTimeout(look)), {
          capture: true,
          once: true,
        });
      }),
    }));
    await page.mouse.down();
    await page.clock.runFor(20);
    expect(Number(await veil.evaluate(({ opacity }) => opacity))).toBeGreaterThan(0);
    await page.mouse.up();
    await done();
  });

  test('that slides off the control does nothing', async () => {
    await button(page, 'Lungo').hover();
    await page.mouse.down();
    await page.mouse.move(600, 600, { steps: 5 });
    await page.clock.runFor(600);
    await page.mouse.up();
    expect(await done()).toBe('');
  });

  test('can come from the keyboard and from a screen reader, once each', async () => {
    for (const key of ['Enter', 'Space']) await button(page, 'Dentro').press(key);
    await page.getByRole('checkbox', { name: 'Casella' }).press('Space');
    await button(page, 'Tocco').evaluate((element: HTMLElement) => element.click());
    expect(await done()).toBe('dentro dentro casella tocco');
  });
});

test('a button that is off says why, until it is told that this was understood', async () => {
  const page = await open('Buttons', { width: 360, height: 740 });
  const dialog = page.getByRole('dialog', { name: 'Perché è spento' });
  const touches = async () => Number(await page.getByTestId('touches').innerText());

  await button(page, 'Spento').click();
  await dialog.getByText('Batti un importo.').waitFor();
  const before = await touches();
  await page.mouse.click(5, 5);
  await page.waitForTimeout(400);
  expect(await dialog.isVisible()).toBe(true);
  expect(await touches()).toBe(before + 1);

  await button(page, 'Ho capito').click();
  await dialog.waitFor({ state: 'detached' });
  await button(page, 'Spento').click();
  await page.keyboard.press('Escape');
  await dialog.waitFor({ state: 'detached' });
});

test('a long list draws only what is near, wherever it is thrown to, and catches up on a slow device', async () => {
  const page = await open('Lists', { sample: 'Cinquemila righe' });
  const slowed = await page.context().newCDPSession(page);
  await slowed.send('Emulation.setCPUThrottlingRate', { rate: 6 });
  const row = (number: number) => page.getByText(`${number}. `);

  await page.mouse.move(640, 600);
  for (const [wheel, number] of [
    [76 * 2500, 2501],
    [-76 * 1000, 1501],
    [76 * 5000, 5000],
  ] as const) {
    await page.mouse.wheel(0, wheel);
    await row(number).waitFor({ timeout: 10_000 });
    expect(await row(number).evaluate((text) => text.getBoundingClientRect().top)).toBeGreaterThan(100);
    expect(await page.getByText(/^\d+\. /).count()).toBeLessThan(30);
  }
  await page.getByText('5000 righe').waitFor();
});

test('the Tab key walks a list beyond the rows that were there at first', async () => {
  const page = await open('Lists', { sample: 'Cinquemila righe' });
  await page.getByRole('button', { name: '1. Tavolo 12' }).focus();
  for (let step = 0; step < 60; step++) {
    await page.keyboard.press('Tab');
    await page.evaluate(() => new Promise(requestAnimationFrame));
  }
  expect(await page.evaluate(() => document.activeElement?.getAttribute('aria-label'))).toMatch(/^4\d\. /);
});

test.each([
  ['Vuoto', 360, 'Nuovo cliente', 1],
  ['Vuoto', 1280, 'Nuovo cliente', 2],
  ['Errore', 1280, 'Riprova', 1],
  ['Errore muto', 1280, 'Riprova', 0],
])('a list in the state "%s" at %i offers "%s" %i times', async (sample, width, name, times) => {
  const page = await open('Lists', { sample, width });
  expect(await page.getByRole('button', { name, exact: true }).count()).toBe(times);
});

test('a badge is read whole on a phone', async () => {
  const page = await open('Lists', { sample: 'Righe', width: 390 });
  const badge = page.getByText('Da fatturare € 1.240,00').first();
  expect(await badge.evaluate(({ scrollWidth, clientWidth }) => scrollWidth - clientWidth)).toBe(0);
});

test('a phone on its side shows the way out of an error', async () => {
  const page = await open('Lists', { sample: 'Errore', width: 800, height: 390 });
  const { y, height } = (await button(page, 'Riprova').boundingBox())!;
  expect(y + height).toBeLessThan(390);
});

test('the bar has room for both its lines where the device enlarges its texts', async () => {
  const page = await open('Alerts', { sample: 'Tutti', width: 390 });
  const edges = await page.getByText('Cassa 1 · Osteria del Porto').evaluate((context) => {
    const heading = context.parentElement!;
    for (const text of heading.querySelectorAll<HTMLElement>('[dir=auto]')) {
      const { fontSize, lineHeight } = getComputedStyle(text);
      text.style.fontSize = `${parseFloat(fontSize) * 1.3}px`;
      text.style.lineHeight = `${parseFloat(lineHeight) * 1.3}px`;
    }
    const bar = heading.parentElement!.getBoundingClientRect();
    const title = heading.querySelector('[role=heading], h1')!.getBoundingClientRect();
    return [title.top - bar.top, bar.bottom - context.getBoundingClientRect().bottom];
  });
  expect(Math.min(...edges)).toBeGreaterThanOrEqual(0);
});

describe('the alerts', () => {
  const pill = (page: Page) => page.getByRole('button', { name: /^Avvisi: / });

  test('lead with the worst and open one at a time', async () => {
    const page = await open('Alerts', { sample: 'Tutti' });
    expect(await pill(page).getAttribute('aria-label')).toBe('Avvisi: 3 carte non registrate, più altri 2');
    // The second tap of a hasty double tap falls beside the panel, and must not close it again.
    await pill(page).dblclick({ delay: 40 });

    await button(page, 'Preconto non stampato').click();
    await page.getByText(/^Il preconto del DDT non è uscito/).waitFor();
    await button(page, 'Senza rete: gli ordini partono appena torna').click();
    await page.getByText(/^La cassa non raggiunge il server/).waitFor();
    expect(await page.getByText(/^Il preconto/).count()).toBe(0);
  });

  test('show what somebody opens at the edge of a low window', async () => {
    const page = await open('Alerts', { sample: 'Tutti', width: 800, height: 390 });
    await pill(page).click();
    await button(page, 'Senza rete: gli ordini partono appena torna').click();
    const edge = async () => {
      const { y, height } = (await button(page, 'Ho capito').boundingBox())!;
      return y + height;
    };
    await expect.poll(edge).toBeLessThan(390);
  });

  test('leave with the last one that is settled, and take no tap from the page', async () => {
    const page = await open('Alerts', { sample: 'Una sola cosa', width: 360, height: 740 });
    await pill(page).click();
    await button(page, 'Preconto non stampato').click();
    await button(page, 'Ho capito').click();
    await button(page, 'Chiudi gli avvisi').waitFor({ state: 'detached' });
    expect(await pill(page).count()).toBe(0);
  });
});

test.each([
  [360, 740, 'S'],
  [360, 740, 'XL'],
  [800, 1280, 'XL'],
  [1280, 800, 'XL'],
])('at %i × %i with texts at %s nothing leaves the page and every control has a name', async (width, height, scale) => {
  const page = await open('Texts', { width, height, scale });
  const check = async () => {
    const outside = await page.evaluate(() => {
      const isScrolledTo = (element: Element | null, way: 'overflowX' | 'overflowY'): boolean =>
        element !== null && (getComputedStyle(element)[way] === 'auto' || isScrolledTo(element.parentElement, way));
      return [...document.querySelectorAll('#root *:not([aria-hidden], [aria-hidden] *)')]
        .filter((element) => {
          const { right, bottom } = element.getBoundingClientRect();
          return (
            (right > window.innerWidth + 1 && !isScrolledTo(element, 'overflowX')) ||
            (bottom > window.innerHeight + 1 && !isScrolledTo(element, 'overflowY'))
          );
        })
        .map((element) => element.textContent);
    });
    expect(outside).toEqual([]);
    expect(await page.locator('#root').ariaSnapshot()).not.toMatch(/- (button|checkbox|textbox|tab)( \[\w+\])*:?$/m);
  };
  for (const section of ['Texts', 'Buttons', 'Tiles', 'Fields', 'Dialogs', 'Touches']) {
    await button(page, section).click();
    await check();
  }
  for (const section of ['Lists', 'Details', 'Alerts']) {
    await button(page, section).click();
    for (const sample of await page.getByRole('tablist').first().getByRole('tab').all()) {
      await sample.click();
      await check();
    }
  }
});
