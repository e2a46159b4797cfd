import type { OpenLink } from './open-link';

export const openLink: OpenLink = async (url) => {
  throw new Error(`No application takes ${url}`);
};
