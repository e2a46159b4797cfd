import type { TestProject } from 'vitest/node';
import { buildPage } from '../dev/web/build-page';

declare module 'vitest' {
  interface ProvidedContext {
    /** The folder of the till's page. */
    page: string;
  }
}

/** The journeys run on the page as it ships, bundled once for all of them. */
export default function setup({ provide }: TestProject): void {
  provide('page', buildPage());
}
