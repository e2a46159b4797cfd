import { parseInvoicingQr } from '../../domain/fiscal-identity/invoicing-qr';

export type ScannedQrKind = 'fiscal' | 'account' | 'shortLink' | 'voucher' | 'other';

/** Every customer's card begins so: the cloud and the till have agreed on it. */
const CUSTOMER_CARD_PREFIX = 'eyJ2I';
const CUSTOMER_CARD = new RegExp(`^${CUSTOMER_CARD_PREFIX}[\\w-]{10,}\\.[\\da-f]{64}$`);
/** Without the letters that people mistake for digits. */
const MEAL_VOUCHER = /^[\dA-HJKMNP-TV-Z]{12}$/;
const SHORT_LINK_CODE = /^[a-z\d]{3,32}$/;

/** What somebody holds in front of the camera. Without `hosts` nothing counts as a link of the app's own. */
export function classifyScannedQr(text: string, hosts: readonly string[] = []): ScannedQrKind {
  if (parseInvoicingQr(text) !== null) return 'fiscal';
  if (CUSTOMER_CARD.test(text.trim())) return 'account';
  if (shortLinkCodeOf(text, hosts) !== null) return 'shortLink';
  return MEAL_VOUCHER.test(text.replace(/\s/g, '').toUpperCase()) ? 'voucher' : 'other';
}

/** The code of a link "https://host/r/code" to one of the app's own hosts. */
export function shortLinkCodeOf(text: string, hosts: readonly string[]): string | null {
  const url = URL.parse(text.trim());
  if (url?.protocol !== 'https:' || url.username !== '' || url.password !== '') return null;
  if (!hosts.some((host) => host.toLowerCase() === url.host.toLowerCase())) return null;
  const [folder, code = '', ...more] = url.pathname.split('/').filter(Boolean);
  const lower = code.toLowerCase();
  return folder === 'r' && more.length === 0 && SHORT_LINK_CODE.test(lower) ? lower : null;
}
