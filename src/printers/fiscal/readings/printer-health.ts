export type PrinterHealth = 'ok' | 'paper_low' | 'needs_z_closure' | 'no_paper' | 'out_of_service';

interface PrinterConditions {
  outOfService: boolean;
  noPaper: boolean;
  needsZClosure: boolean;
  paperLow: boolean;
}

/** The worst of them is the one the operator has to see to first. */
export function healthOf({ outOfService, noPaper, needsZClosure, paperLow }: PrinterConditions): PrinterHealth {
  if (outOfService) return 'out_of_service';
  if (noPaper) return 'no_paper';
  if (needsZClosure) return 'needs_z_closure';
  return paperLow ? 'paper_low' : 'ok';
}
