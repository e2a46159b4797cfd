import { defineConfig } from 'vitest/config';
import { BaseSequencer, type TestSpecification } from 'vitest/node';

/** Whoever starts last keeps everybody waiting, and a fresh clone knows no times yet. */
const LONGEST = [
  'dev/soak/month.test.ts',
  'src/links/lan/lan-link.test.ts',
  'dev/soak/technician/week.test.ts',
  'dev/soak/',
  'e2e/evening/',
  'e2e/sessions.test.ts',
  'e2e/money/cards.test.ts',
];

const placeOf = ({ moduleId }: TestSpecification): number => {
  const place = LONGEST.findIndex((path) => moduleId.includes(`/${path}`));
  return place < 0 ? LONGEST.length : place;
};

class LongestFirst extends BaseSequencer {
  override async sort(files: TestSpecification[]): Promise<TestSpecification[]> {
    return (await super.sort(files)).toSorted((a, b) => placeOf(a) - placeOf(b));
  }
}

export default defineConfig({
  resolve: { extensions: ['.node.ts', '.ts', '.tsx', '.mjs', '.js', '.json'] },
  test: {
    // Nothing may depend on the machine's own zone, so the tests run far away from Rome.
    env: { TZ: 'Pacific/Auckland' },
    // A process serves many files: `fresh-start` gives it back to each as new.
    isolate: false,
    setupFiles: ['dev/fresh-start.ts', 'dev/patient-waits.ts'],
    sequence: { setupFiles: 'list', sequencer: LongestFirst },
    // A busy machine is no fault of the till.
    testTimeout: 30_000,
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
          maxWorkers: '75%',
          sequence: { groupOrder: 1 },
        },
      },
    ],
  },
});
