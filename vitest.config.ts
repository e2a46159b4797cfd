import { defineConfig } from 'vitest/config';

export default defineConfig({
  resolve: { extensions: ['.node.ts', '.ts', '.tsx', '.mjs', '.js', '.json'] },
  test: {
    include: ['src/**/*.test.ts', 'src/**/*.test.tsx', 'dev/**/*.test.ts'],
    // Nothing may depend on the machine's own zone, so the tests run far away from Rome.
    env: { TZ: 'Pacific/Auckland' },
  },
});
