/** What stands before the names of a domain's cookies. */
export const cookieNamespace = (domain: string): string =>
  domain.replace(/^\./, '').replaceAll(/[^A-Za-z0-9]/g, '_') || 'local';
