export const DEFAULT_DOCUMENT_ACCENT_COLOR = '#454F5B';
export const DOCUMENT_DARK_TEXT_COLOR = '#1C252E';
export const DOCUMENT_LIGHT_TEXT_COLOR = '#FFFFFF';

/** What dark text on an accent colour always reaches. */
export const MIN_DOCUMENT_CONTRAST = 4.5;
/** Brand colours are read in large letters, which get by with less. */
export const MIN_DOCUMENT_BRAND_CONTRAST = 2.5;

export const DOCUMENT_ACCENT_COLOR_PATTERN = /^#[0-9A-F]{6}$/;

const PAGE_COLOR = '#FFFFFF';
const SHADES = 50;

/** All colours are written "#RRGGBB". */
export interface DocumentPalette {
  accent: string;
  /** Text drawn on the accent. */
  onAccent: string;
  /** Text on the white page that takes after the accent. */
  label: string;
}

export function normalizeDocumentAccentColor(text: string): string | null {
  const color = text.trim().toUpperCase();
  return DOCUMENT_ACCENT_COLOR_PATTERN.test(color) ? color : null;
}

export function documentPalette(color?: string | null): DocumentPalette {
  const accent = normalizeDocumentAccentColor(color ?? '') ?? DEFAULT_DOCUMENT_ACCENT_COLOR;
  const takesLightText = isReadable(DOCUMENT_LIGHT_TEXT_COLOR, accent);
  return {
    accent,
    onAccent: takesLightText ? DOCUMENT_LIGHT_TEXT_COLOR : DOCUMENT_DARK_TEXT_COLOR,
    label: readableShade(accent),
  };
}

const isReadable = (text: string, background: string) =>
  documentContrastRatio(text, background) >= MIN_DOCUMENT_BRAND_CONTRAST;

/** The lightest shade of the colour that can be read on the page. */
function readableShade(color: string): string {
  let shade = color;
  for (let step = 1; !isReadable(shade, PAGE_COLOR); step++) {
    shade = toColor(channelsOf(color).map((channel) => Math.round((channel * (SHADES - step)) / SHADES)));
  }
  return shade;
}

/** From 1 for equal colours to 21 for black and white, as the accessibility guidelines for the web measure it. */
export function documentContrastRatio(a: string, b: string): number {
  const [darker, lighter] = [luminanceOf(a), luminanceOf(b)].sort((one, other) => one - other);
  return (lighter! + 0.05) / (darker! + 0.05);
}

function luminanceOf(color: string): number {
  const [red, green, blue] = channelsOf(color).map((channel) => {
    const share = channel / 255;
    return share <= 0.03928 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4;
  });
  return 0.2126 * red! + 0.7152 * green! + 0.0722 * blue!;
}

const channelsOf = (color: string) => [1, 3, 5].map((from) => Number.parseInt(color.slice(from, from + 2), 16));

const toColor = (channels: readonly number[]) =>
  `#${channels.map((channel) => channel.toString(16).padStart(2, '0')).join('')}`.toUpperCase();
