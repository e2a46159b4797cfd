/** Breaks a text between its words, and inside a word that is longer than a line. `indent` begins every line but the first. */
export function wrapText(text: string, width: number, indent = ''): string[] {
  if (width <= 0 || text.length <= width) return [text];
  const hanging = indent.length < width ? indent : '';
  const lines: string[] = [];
  let rest = text.trimEnd();
  while (rest.length > width) {
    const space = rest.lastIndexOf(' ', width);
    const end = space > rest.search(/\S/) ? space : width;
    lines.push(rest.slice(0, end));
    rest = hanging + rest.slice(end).trimStart();
  }
  return [...lines, rest];
}
