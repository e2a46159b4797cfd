import type { CopyKind, CourtesyCopyRequest } from '../../printers/copies/copy-request';
import type { CopyRoute } from './copy-route';

type Skipped = { status: 'skipped'; reason: string };

export type PrintAnswer = { status: 'queued'; printerId: string } | { status: 'already_known' } | Skipped;

/** Makes the sheets that guests get beside a fiscal document or before it. It answers at once; the paper comes later. */
export interface CopyPrinting {
  printCopy(request: CourtesyCopyRequest): PrintAnswer;
  copyRoute(kind: CopyKind): CopyRoute;
}
