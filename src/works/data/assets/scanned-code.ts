import { env } from '../../../accounts/session/env';
import { classifyScannedQr, shortLinkCodeOf } from '../../../customers/scanner/classify-scanned-qr';
import { shortLinkCodeFromUrl } from '../../../domain/works/assets/asset-link';

/** The code of an asset as somebody types or pastes it: its label's whole link will do. */
export const normalizeCode = (text: string): string => shortLinkCodeFromUrl(text) ?? text.trim();

/** Whose links an asset's label may carry: only the cloud's own. */
export function assetShortLinkHosts(apiUrl: string = env.apiUrl): string[] {
  const host = URL.parse(apiUrl)?.host;
  return host ? [host.toLowerCase()] : [];
}

const BEGINS_AS_ADDRESS = /^[a-z][a-z\d+.-]*:/i;

/** The code of an asset that a camera or a tag has read; null for whatever else people hold in front of it. */
export function scannedCodeOf(text: string, hosts: readonly string[]): string | null {
  const kind = classifyScannedQr(text, hosts);
  if (kind === 'shortLink') return shortLinkCodeOf(text, hosts);
  const code = text.trim();
  return kind === 'other' && code !== '' && !BEGINS_AS_ADDRESS.test(code) ? code : null;
}
