import { isAccepted } from '../epson/answer';
import { rawTextOf, textOf } from './answer';

const CHARACTERS: Record<string, string> = { amp: '&', lt: '<', gt: '>', quot: '"', apos: "'" };

export function headerLineCountOf(reply: string): number | null {
  const count = textOf(reply, 'responseBuf') ?? '';
  return isAccepted(reply) && /^[1-9]$/.test(count) ? Number(count) : null;
}

/** The row's number, a digit for its style, its length and as many characters, without the blanks that fill it up. */
export function headerLineOf(reply: string, row: number): string | null {
  const text = (rawTextOf(reply, 'responseBuf') ?? '').replace(
    /&(amp|lt|gt|quot|apos);/g,
    (_entity, name: string) => CHARACTERS[name]!,
  );
  const [head, number, length] = /^(\d)\d(\d\d)/.exec(text) ?? [];
  if (head === undefined || Number(number) !== row) return null;
  return text.slice(head.length, head.length + Number(length)).trimEnd();
}
