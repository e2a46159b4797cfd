import type { RemoteWork } from '../../../../../api/operations/works/works';

type ReportedWork = Pick<RemoteWork, 'status' | 'performedWork' | 'addressId' | 'customerId'>;

/** What the report needs before it can leave; null where only the cloud knows. */
export const reportChecklist = ({ status, performedWork, addressId, customerId }: ReportedWork) => [
  { id: 'exists', label: 'L’intervento esiste ancora', ok: true },
  { id: 'done', label: 'L’intervento è «Fatto»', ok: status === 'done' },
  { id: 'body', label: '«Cos’è stato fatto» è compilato', ok: Boolean(performedWork?.trim()) },
  { id: 'recipients', label: 'C’è un contatto a cui inviarlo', ok: addressId || customerId ? null : false },
  { id: 'emitter', label: 'L’attività ha i dati di fatturazione per l’intestazione', ok: null },
];
