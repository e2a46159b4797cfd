import { Observed } from '../../ui/kit/observed';
import type { HubEntry } from '../stack/hub-entry';

/** The document that somebody wants to say something about: whether it came out, and under which number. */
export const documentInDoubt = new Observed<HubEntry | null>(null);
