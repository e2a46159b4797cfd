import { useEffect, useEffectEvent } from 'react';
import type { WorkCustomerItem } from '../../api/operations/works/work-customers';
import type { WorkCapabilities } from '../../domain/works/capabilities';
import type { FieldWork } from '../../domain/works/field-work';
import type { WorkGestures } from '../data/gestures/work-gestures';

/** What every step is given. */
export interface CompileStepProps {
  work: FieldWork;
  caps: WorkCapabilities;
  /** Without a network those of the works on the device. */
  customers: readonly WorkCustomerItem[];
  onCustomersChanged: () => void;
  gestures: WorkGestures;
  timeZone: string;
  stepNumber: number;
  stepCount: number;
  /** Null where there is no step before. */
  onBack: (() => void) | null;
  /** The step is through: whatever it had to save is saved. */
  onNext: () => void;
  /** Leaves the work as it is. */
  onExit: () => void;
  /** Whether something typed in the step isn't saved yet. */
  onDirty: (isDirty: boolean) => void;
}

/** Also tells when whatever held something typed is gone. */
export function useTellDirty(isDirty: boolean, onDirty: CompileStepProps['onDirty']): void {
  const tell = useEffectEvent(onDirty);
  useEffect(() => {
    if (!isDirty) return;
    tell(true);
    return () => tell(false);
  }, [isDirty]);
}
