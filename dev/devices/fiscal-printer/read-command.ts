/**
 * Turns a request body into a kind and a flat list of elements, or null when any part doesn't fit.
 * One expression checks the envelope and cuts out the content; a second walks through the content
 * element by element, with no gaps allowed.
 */
export interface CommandElement {
  name: string;
  attributes: Record<string, string>;
}

export interface EpsonCommand {
  /** "printerFiscalReceipt" and its like. */
  kind: string;
  elements: CommandElement[];
}

const ENVELOPE =
  /^<\?xml version="1\.0" encoding="utf-8"\?>\s*<(\w+):Envelope xmlns:\1="http:\/\/schemas\.xmlsoap\.org\/soap\/envelope\/">\s*<\1:Body>\s*<(\w+)>([^]*)<\/\2>\s*<\/\1:Body>\s*<\/\1:Envelope>\s*$/;
const ELEMENT = /\s*<(\w+)((?:\s+\w+="[^"<]*")*)\s*\/>\s*/y;
const ATTRIBUTE = /(\w+)="([^"]*)"/g;
// oxlint-disable-next-line no-control-regex
const NOT_XML = /&(?!(amp|lt|gt|quot|apos);)|[\u0000-\u0008\u000b\u000c\u000e-\u001f]/;

const CHARACTERS: Record<string, string> = { amp: '&', lt: '<', gt: '>', quot: '"', apos: "'" };
/**
 * One pass, so "&amp;lt;" ends as "&lt;" and not as "<". NOT_XML has already turned away names
 * that CHARACTERS lacks.
 */
const unescape = (text: string) => text.replace(/&(\w+);/g, (_entity, name: string) => CHARACTERS[name]!);

/** Null for a body that isn't the XML this printer takes. */
export function readCommand(body: string): EpsonCommand | null {
  const [, , kind, content] = ENVELOPE.exec(body) ?? [];
  if (kind === undefined || content === undefined || NOT_XML.test(content)) return null;
  const elements: CommandElement[] = [];
  // The sticky expression is shared between calls and keeps its position: after a body read to the
  // end, the next would start there.
  ELEMENT.lastIndex = 0;
  while (ELEMENT.lastIndex < content.length) {
    const [, name, attributes] = ELEMENT.exec(content) ?? [];
    if (name === undefined) return null;
    const pairs = Array.from(attributes!.matchAll(ATTRIBUTE), ([, key, value]) => [key!, unescape(value!)]);
    elements.push({ name, attributes: Object.fromEntries(pairs) as Record<string, string> });
  }
  return { kind, elements };
}
