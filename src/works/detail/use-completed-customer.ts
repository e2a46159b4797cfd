import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useLayoutEffect, useRef } from 'react';
import { useOnReturn } from '../planning/form/page/use-on-return';

const LOOK_AGAIN_MS = 30_000;

/** Somebody else may complete the customer, on another page or device: as long as something is missing, the page looks again. */
export function useCompletedCustomer(isToComplete: boolean, lookAgain: () => void): void {
  const latest = useRef(lookAgain);
  useLayoutEffect(() => {
    latest.current = lookAgain;
  });
  useOnReturn(() => {
    if (isToComplete) lookAgain();
  });
  useFocusEffect(
    useCallback(() => {
      if (!isToComplete) return;
      const timer = setInterval(() => latest.current(), LOOK_AGAIN_MS);
      return () => clearInterval(timer);
    }, [isToComplete]),
  );
}
