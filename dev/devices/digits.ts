/** A number as printers write it, with as many zeros before it as it takes. */
export const digits = (value: number, length: number): string => String(value).padStart(length, '0');
