const NAMED_CHARACTERS = new Map(
  Object.entries({
    amp: '&',
    lt: '<',
    gt: '>',
    quot: '"',
    apos: "'",
    nbsp: '\u00A0',
    mdash: '—',
    ndash: '–',
    hellip: '…',
    laquo: '«',
    raquo: '»',
    ldquo: '“',
    rdquo: '”',
    lsquo: '‘',
    rsquo: '’',
    copy: '©',
    reg: '®',
    trade: '™',
    euro: '€',
    pound: '£',
    cent: '¢',
    bull: '•',
    middot: '·',
  }),
);

const LAST_CODE_POINT = 0x10ffff;

/** A rich text as a ticket or a message shows it; null when there is nothing to read in it. */
export function htmlToPlainText(html: string | null): string | null {
  if (html === null) return null;
  const text = html
    .replace(/<li\b[^>]*>/gi, '\n• ')
    .replace(/<\/?(?:p|div|li|h[1-6])\b[^>]*>|<br\s*\/?>/gi, '\n')
    .replace(/<[^>]+>/g, '')
    // Only now, so that a tag which the author wrote out stays in the text.
    .replace(/&(?:([a-z]+)|#(\d+)|#x([\da-fA-F]+));/g, decodeReference)
    .replace(/[ \t]+/g, ' ')
    .replace(/ ?\r?\n ?/g, '\n')
    .replace(/\n{3,}/g, '\n\n')
    .trim();
  return text || null;
}

function decodeReference(reference: string, name?: string, decimal?: string, hexadecimal?: string): string {
  if (name) return NAMED_CHARACTERS.get(name) ?? reference;
  const codePoint = decimal ? Number(decimal) : Number.parseInt(hexadecimal!, 16);
  return codePoint <= LAST_CODE_POINT ? String.fromCodePoint(codePoint) : reference;
}
