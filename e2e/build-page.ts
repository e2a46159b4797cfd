import { buildPage } from '../dev/web/build-page';

/** The journeys run on the page as it ships, bundled once for all of them. */
export default function setup(): void {
  buildPage();
}
