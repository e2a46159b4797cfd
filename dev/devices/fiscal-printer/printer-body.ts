import type { FiscalMemory } from './fiscal-memory';
import type { RtSettings } from './rt-settings';

export interface PrinterState {
  paper: 'ok' | 'low' | 'out';
  outOfService: boolean;
  needsZClosure: boolean;
  drawerOpenings: number;
  /** It takes every receipt but those that play in the lottery. */
  refusesLottery: boolean;
}

/** The printer behind its network interface. */
export interface PrinterBody {
  memory: FiscalMemory;
  state: PrinterState;
  settings: RtSettings;
  /** Once the answer is out. */
  restart(): void;
  show?: (paper: string[]) => void;
}
