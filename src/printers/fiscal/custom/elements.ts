import { escapeAttribute } from '../epson/commands';

export const DECLARATION = '<?xml version="1.0" encoding="utf-8"?>';

/** An attribute without a value is left out. */
export function element(name: string, attributes: Record<string, string | number | undefined> = {}): string {
  const written = Object.entries(attributes).flatMap(([key, value]) =>
    value === undefined ? [] : ` ${key}="${escapeAttribute(String(value))}"`,
  );
  return `<${name}${written.join('')}/>`;
}
