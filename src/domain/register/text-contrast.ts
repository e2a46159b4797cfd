/** Black or white, whichever reads better on a background written "#RRGGBB". */
export function contrastText(color: string): '#000000' | '#FFFFFF' {
  const hex = color.replace('#', '');
  const channel = (from: number) => Number.parseInt(hex.slice(from, from + 2), 16);
  const luminance = (0.299 * channel(0) + 0.587 * channel(2) + 0.114 * channel(4)) / 255;
  return luminance > 0.5 ? '#000000' : '#FFFFFF';
}
