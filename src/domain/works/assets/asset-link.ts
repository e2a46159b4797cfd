const SHORT_CODE = /^[a-z0-9]{3,32}$/;

/** The code in the address on an asset's label, "https://…/r/abc123"; null for any other text. */
export function shortLinkCodeFromUrl(text: string): string | null {
  const address = parseAddress(text);
  if (!address || !['https:', 'http:'].includes(address.protocol)) return null;
  const segments = address.pathname.split('/').filter((segment) => segment !== '');
  if (segments.length === 2 && segments[0] === 'r') segments.shift();
  const code = segments.length === 1 ? segments[0]!.toLowerCase() : '';
  return SHORT_CODE.test(code) ? code : null;
}

function parseAddress(text: string): URL | null {
  try {
    return new URL(text.trim());
  } catch {
    return null;
  }
}
