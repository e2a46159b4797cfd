/*
 * Plays a guest over HTTP before one idle and one waiting desk, and checks the amount, the
 * escaping and the act that arrives.
 */
import { expect, it, vi } from 'vitest';
import { startGuestPage } from './guest-page';

it('lets somebody play the guest', async () => {
  const act = vi.fn();
  const page = await startGuestPage();
  page.add({ name: 'POS banco', waiting: () => null, act });
  page.add({ name: 'POS sala', waiting: () => ({ amountCents: 1250, text: 'Tavolo <4>' }), act });
  const text = await (await fetch(page.url)).text();
  expect(text).toContain('€ 12,50</b> Tavolo &#60;4&#62;');
  // The idle desk draws no buttons, so the first Paga belongs to index 1.
  const [, action] = /action="([^"]+)"><button>Paga/.exec(text)!;
  await fetch(page.url + action, { method: 'POST' });
  expect(act).toHaveBeenCalledExactlyOnceWith('approved');
  await page.stop();
});
