/** What there is of the parts, on one line. */
export const joined = (separator: string, ...parts: readonly (string | false | null | undefined)[]): string =>
  parts.filter((part) => part && part.trim()).join(separator);
