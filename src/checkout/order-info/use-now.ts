import { useEffect, useState } from 'react';
import { houseNow } from '../../store/server-clock';

const TICK_MS = 30_000;

/** For what is told in minutes. */
export function useNow(): Date {
  const [now, setNow] = useState(houseNow);
  useEffect(() => {
    const timer = setInterval(() => setNow(houseNow()), TICK_MS);
    return () => clearInterval(timer);
  }, []);
  return now;
}
