import { expect, it, vi } from 'vitest';
import { registerBarContext, registerBarTitle } from './register-bar';

vi.mock('../../ui/navigation/use-pos-navigation', () => ({}));

it.each([
  { title: registerBarTitle('12', '#7', true), reads: '● 12 · #7' },
  { title: registerBarTitle('Banco'), reads: 'Banco' },
  { title: registerBarContext(4, 'Terrazza'), reads: '4 coperti · Terrazza' },
  { title: registerBarContext(1, null), reads: '1 coperto' },
  { title: registerBarContext(0, ''), reads: '' },
])('the bar reads "$reads"', ({ title, reads }) => {
  expect(title).toBe(reads);
});
