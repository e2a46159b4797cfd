import { newId } from '../../../platform/random/new-id';

interface FaultReport {
  assetId: string;
  reason: string;
  body?: string;
}

/**
 * An answer that was lost must not make two reports of one: sent again as it was, a report keeps its id. What was
 * corrected meanwhile is another one, or the office would go on reading the first.
 */
export function createReportIds(): (report: FaultReport) => string {
  const ids = new Map<string, string>();
  return (report) => {
    const said = JSON.stringify(report);
    const id = ids.get(said) ?? newId();
    ids.set(said, id);
    return id;
  };
}
