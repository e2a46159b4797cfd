import { useEffect } from 'react';
import { Observed } from '../../platform/observed';
import { useObserved } from './observed';

const payments = new Observed(0);

/** While `pays`, nothing comes up by itself that can wait. */
export function useGuestPays(pays: boolean): void {
  useEffect(() => {
    if (!pays) return;
    payments.set(payments.get() + 1);
    return () => payments.set(payments.get() - 1);
  }, [pays]);
}

export const useIsGuestPaying = (): boolean => useObserved(payments) > 0;
