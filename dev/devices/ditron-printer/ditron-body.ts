import type { FiscalMemory } from '../fiscal-printer/fiscal-memory';

export interface DitronState {
  /** 4 and 6 are in service. */
  service: number;
  /** Its faults and conditions, one bit each. */
  flags: number;
  /** When its first fiscal day began. */
  sealedAt: number;
  isDigital: boolean;
  /** Per cent, of the slots from 1 on. */
  vatRates: number[];
  departments: Map<number, string>;
}

export interface DitronBody {
  memory: FiscalMemory;
  state: DitronState;
  show?: (paper: string[]) => void;
}
