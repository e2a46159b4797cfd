import { log } from '../../../platform/log';
import { openLink } from '../../../platform/open-link';
import type { UpdateRoute } from './update-route';

export type UpdateOpenOutcome =
  | { kind: 'opened'; url: string }
  /** The first address was refused. */
  | { kind: 'fallback'; url: string }
  | { kind: 'failed'; url: string };

export async function openUpdateUrl({ url, fallback }: Omit<UpdateRoute, 'source'>): Promise<UpdateOpenOutcome> {
  try {
    await openLink(url);
    log.info('[update] aperto', url);
    return { kind: 'opened', url };
  } catch (error) {
    log.warn('[update] impossibile aprire', url, error);
  }
  if (fallback === url) return { kind: 'failed', url };
  try {
    await openLink(fallback);
    return { kind: 'fallback', url: fallback };
  } catch (error) {
    log.error('[update] nessuna strada per aggiornare', fallback, error);
    return { kind: 'failed', url: fallback };
  }
}

/** What the user has to know of it. */
export function outcomeText(outcome: UpdateOpenOutcome | null): string | null {
  if (outcome?.kind === 'fallback') return "Il market non si è aperto: è stato avviato il download dell'APK.";
  if (outcome?.kind === 'failed') return `Non è stato possibile aprire:\n${outcome.url}\n\nContatta il supporto.`;
  return null;
}
