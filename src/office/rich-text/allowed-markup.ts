/** What a rich text may be made of; an editor drops the rest. */
export const RICH_TEXT_ALLOWED_TAGS = [
  'p',
  'br',
  'h2',
  'h3',
  'h4',
  'strong',
  'b',
  'em',
  'i',
  'u',
  's',
  'ul',
  'ol',
  'li',
  'blockquote',
  'hr',
  'a',
] as const;

/** The page around a text has the only first-level heading. */
export const RICH_TEXT_HEADING_REMAP = { h1: 'h2' } as const;

export const RICH_TEXT_STYLE_TAGS = ['p', 'h2', 'h3', 'h4'] as const;

export const RICH_TEXT_ALLOWED_ATTRIBUTES = {
  a: ['href', 'target', 'rel'],
  p: ['style'],
  h2: ['style'],
  h3: ['style'],
  h4: ['style'],
} as const;

/** The only style that a text may set. */
export const RICH_TEXT_ALLOWED_TEXT_ALIGN = ['left', 'center', 'right', 'justify'] as const;

export const RICH_TEXT_ALLOWED_HREF_SCHEMES = ['https', 'mailto', 'tel'] as const;

export const RICH_TEXT_FORCED_LINK_ATTRIBUTES = { target: '_blank', rel: 'noopener noreferrer nofollow' } as const;
