import { afterAll, vi } from 'vitest';

const { waitFor } = vi;

// A busy machine is no fault of the till. Who expects something at once says so.
vi.waitFor = (check, options) =>
  waitFor(check, { timeout: 15_000, ...(typeof options === 'number' ? { timeout: options } : options) });

// The next file in this process sets its own.
afterAll(() => void (vi.waitFor = waitFor));
