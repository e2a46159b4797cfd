export interface CoversEdit {
  current: number;
  wanted: number;
  /** How many guests have paid their cover. */
  paid: number;
}

export function coversChange({ current, wanted, paid }: CoversEdit): 'unchanged' | 'below_paid' | 'set' {
  if (wanted === current) return 'unchanged';
  return wanted < paid ? 'below_paid' : 'set';
}
