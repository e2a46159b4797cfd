import { openTcp } from '../tcp/index';
import { PAGE_DOOR } from '../tcp/page-door';
import type { FoundDevice, HandsFree } from './hands-free';
import { PHONES_PATH, pipeOverTcp } from './pipe-over-tcp';

async function phonesOnTheDesk(): Promise<FoundDevice[]> {
  const response = await fetch(PHONES_PATH);
  return (await response.json()) as FoundDevice[];
}

const phones: HandsFree = {
  requestPermissions: async () => true,
  hasPermissions: async () => true,
  listPaired: async () => (await phonesOnTheDesk()).filter(({ bonded }) => bonded),
  search: async (found) => (await phonesOnTheDesk()).forEach(found),
  stopSearch: async () => {},
  pair: async () => true,
  openSettings() {},
  openPipe: pipeOverTcp(openTcp),
};

/** Null for a page without a door: it reaches no phone. */
export const handsFree = PAGE_DOOR.key === '' ? null : phones;
