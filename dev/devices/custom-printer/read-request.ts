/*
 * Turns a request body into the list of commands inside its printer element, or null when some
 * part doesn't fit. The envelope comes off first, the content is checked for stray ampersands and
 * control characters, and then it is read element by element to its end.
 */
import type { CommandElement } from '../fiscal-printer/read-command';

const REQUEST = /^<\?xml version="1\.0" encoding="utf-8"\?>\n?<(printer\w+)>([^]*)<\/\1>$/;
const ELEMENT = /\s*<(\w+)((?: \w+="[^"<]*")*) ?(?:\/>|><\/\1>)\s*/y;
// oxlint-disable-next-line no-control-regex
const NOT_XML = /&(?!(amp|lt|gt|quot);)|[\u0000-\u0008\u000b\u000c\u000e-\u001f]/;
const CHARACTERS: Record<string, string> = { '&amp;': '&', '&lt;': '<', '&gt;': '>', '&quot;': '"' };

/** Null for a body that isn't the XML this printer takes. */
export function readRequest(body: string): CommandElement[] | null {
  const content = REQUEST.exec(body)?.[2];
  if (!content || NOT_XML.test(content)) return null;
  const elements: CommandElement[] = [];
  // The pattern is shared between calls, and a body read to its end leaves lastIndex there.
  ELEMENT.lastIndex = 0;
  while (ELEMENT.lastIndex < content.length) {
    const [, name, written] = ELEMENT.exec(content) ?? [];
    if (name === undefined) return null;
    const attributes: CommandElement['attributes'] = {};
    for (const [, key, value] of written!.matchAll(/(\w+)="([^"]*)"/g)) {
      // NOT_XML has let through just the four entities in CHARACTERS, so the lookup finds each.
      attributes[key!] = value!.replace(/&\w+;/g, (entity) => CHARACTERS[entity]!);
    }
    elements.push({ name, attributes });
  }
  return elements;
}
