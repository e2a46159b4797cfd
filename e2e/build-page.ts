import type { TestProject } from 'vitest/node';
import { buildPage } from '../dev/web/build-page';
import { installedBrowser } from '../dev/web/browser';

declare module 'vitest' {
  interface ProvidedContext {
    /** The folder of the till's page. */
    page: string;
    /** The folder of the page that shows parts of the till by themselves. */
    pieces: string;
  }
}

/** The journeys run on the page as it ships, bundled once for all of them. */
export default function setup({ provide }: TestProject): void {
  installedBrowser();
  provide('page', buildPage());
  provide('pieces', buildPage('pieces'));
}
