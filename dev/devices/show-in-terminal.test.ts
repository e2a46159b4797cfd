import { afterEach, expect, it, vi } from 'vitest';
import { showInTerminal } from './show-in-terminal';

const { isTTY } = process.stdout;
afterEach(() => void (process.stdout.isTTY = isTTY));

it.each([true, false])('shows a sheet with its bold letters in a terminal only: %s', (inTerminal) => {
  const printed = vi.spyOn(console, 'log').mockReturnValue();
  process.stdout.isTTY = inTerminal;
  showInTerminal('Cucina', ['\u001b[1m2 Pansoti\u001b[0m']);
  const dish = inTerminal ? '\u001b[1m2 Pansoti\u001b[0m' : '2 Pansoti';
  expect(printed.mock.calls).toEqual([[`┌─ Cucina ──┐\n│ ${dish} │\n└───────────┘`]]);
});
