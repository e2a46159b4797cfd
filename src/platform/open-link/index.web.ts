import type { OpenLink } from './open-link';

function openTab(url: string): void {
  const tab = window.open();
  if (!tab) throw new Error(`The browser keeps ${url} from opening`);
  tab.opener = null;
  tab.location.href = url;
}

const openWithin = (url: string) => window.location.assign(url);

/** A page isn't told whether a program took an address, so it only opens the kinds that every PC has one for. */
const OPENERS: Record<string, (url: string) => void> = {
  'http:': openTab,
  'https:': openTab,
  'mailto:': openWithin,
  'tel:': openWithin,
};

export const openLink: OpenLink = async (url) => {
  const open = OPENERS[new URL(url).protocol];
  if (!open) throw new Error(`No application takes ${url}`);
  open(url);
};
