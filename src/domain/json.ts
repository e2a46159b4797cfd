// For texts and values from outside, before anybody knows what they hold.

export type JsonObject = Record<string, unknown>;

export const isRecord = (value: unknown): value is JsonObject =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** What the text holds; undefined when there is none or it can't be read. */
export function parseJson(text: string | null): unknown {
  if (text === null) return undefined;
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

/** More than any device or service nests what it says. */
const DEEPEST = 64;

/**
 * Asked of what anybody on the network may send, before it is parsed: a text of nothing but brackets would keep the till
 * busy for a second.
 */
export function nestsTooDeep(text: string): boolean {
  let depth = 0;
  for (let at = 0; at < text.length; at++) {
    const char = text[at];
    if (char === '"') {
      at = endOfString(text, at);
      if (at < 0) return false;
    } else if (char === '[' || char === '{') {
      if (++depth > DEEPEST) return true;
    } else if (char === ']' || char === '}') depth--;
  }
  return false;
}

/** Where the string that begins there ends; -1 when it doesn't. */
function endOfString(text: string, start: number): number {
  let end = text.indexOf('"', start + 1);
  while (end >= 0 && isEscaped(text, end)) end = text.indexOf('"', end + 1);
  return end;
}

function isEscaped(text: string, at: number): boolean {
  let first = at;
  while (text[first - 1] === '\\') first--;
  return (at - first) % 2 === 1;
}

/** A stored record that can't be read says nothing. */
export function parseJsonRecord<Said extends object = JsonObject>(text: string | null): Partial<Said> {
  const value = parseJson(text);
  return isRecord(value) ? (value as Partial<Said>) : {};
}

/** A stored list that can't be read is an empty one: a till starts with it rather than not at all. */
export function parseJsonList(text: string | null): unknown[] {
  const value = parseJson(text);
  return Array.isArray(value) ? value : [];
}
