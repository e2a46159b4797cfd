interface Scope {
  businessId: string;
  locationId: string;
}

const locationPath = ({ businessId, locationId }: Scope) =>
  `/b/${encodeURIComponent(businessId)}/l/${encodeURIComponent(locationId)}`;

/** Where the back office shows a work. */
export const workWebPath = (scope: Scope, workId: string): string =>
  `${locationPath(scope)}/work/${encodeURIComponent(workId)}`;

export const contractWebPath = (scope: Scope, contractId: string): string =>
  `${locationPath(scope)}/work/contracts/${encodeURIComponent(contractId)}?edit=1`;

/** What was saved on a page of the back office. */
export function savedNotice(path: string): string {
  if (path.includes('/customers/')) return 'Dati del cliente salvati';
  return path.includes('/work/contracts/') ? 'Contratto salvato' : 'Intervento salvato';
}
