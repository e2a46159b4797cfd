import { beforeEach, expect, it, vi } from 'vitest';
import { openMail, openMaps } from './contact-links';

const openLink = vi.hoisted(() => vi.fn<(url: string) => Promise<void>>());
vi.mock('../../platform/open-link', () => ({ openLink }));

beforeEach(() => void openLink.mockReset().mockResolvedValue());

it('writes to one recipient, whatever stands in a stored address', () => {
  openMail(' gino@example.it?bcc=altri@example.it ', vi.fn());
  expect(openLink).toHaveBeenCalledWith('mailto:gino@example.it%3Fbcc%3Daltri@example.it');
});

it('shows an address on the web where no application shows maps, and says when nothing does', async () => {
  const report = vi.fn();
  openLink.mockRejectedValueOnce(new Error('geo'));
  openMaps('Via Roma 12, Genova', report);
  await expect
    .poll(() => openLink.mock.lastCall?.[0])
    .toContain('/maps/search/?api=1&query=Via%20Roma%2012%2C%20Genova');
  expect(report).not.toHaveBeenCalled();
  openLink.mockRejectedValue(new Error('nothing'));
  openMaps('Via Roma 12, Genova', report);
  await expect.poll(() => report.mock.calls).toEqual([["Non trovo un'app di mappe per aprire l'indirizzo."]]);
});
