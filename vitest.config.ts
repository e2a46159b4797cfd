import { defineConfig } from 'vitest/config';

export default defineConfig({
  resolve: { extensions: ['.node.ts', '.ts', '.tsx', '.mjs', '.js', '.json'] },
  test: {
    // Nothing may depend on the machine's own zone, so the tests run far away from Rome.
    env: { TZ: 'Pacific/Auckland' },
    // A busy machine is no fault of the till.
    testTimeout: 30_000,
    setupFiles: 'dev/patient-waits.ts',
    expect: { poll: { timeout: 15_000 } },
    hookTimeout: 60_000,
    projects: [
      {
        extends: true,
        test: {
          name: 'rules',
          include: ['src/**/*.test.{ts,tsx}', 'dev/**/*.test.ts'],
          exclude: ['**/*.{browser,jvm}.test.ts'],
        },
      },
      {
        extends: true,
        test: {
          name: 'journeys',
          include: ['e2e/**/*.test.ts', 'dev/**/*.browser.test.ts'],
          globalSetup: 'e2e/build-page.ts',
          testTimeout: 120_000,
          // A whole machine takes part, down to the browser's own processes. The report marks whoever needed a second try.
          retry: 1,
          // Browsers want the machine to themselves: they start when the rules are through.
          maxWorkers: 3,
          sequence: { groupOrder: 1 },
        },
      },
    ],
  },
});
