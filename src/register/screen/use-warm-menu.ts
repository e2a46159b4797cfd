import { useEffect } from 'react';
import { readProducts } from '../../store/catalogue/readers/products';
import { StoredRead } from '../../store/db/stored-read';
import { whenIdle } from '../../ui/kit/user-activity';
import { useTill } from '../../ui/navigation/till';

const QUIET_MS = 500;
const MAX_WAIT_MS = 10_000;

/**
 * Reads the menu as soon as nobody touches the till. With thousands of products, whoever opens the first register after a
 * start would have to wait for it.
 */
export function useWarmMenu(): void {
  const { db, locationId } = useTill();
  useEffect(() => {
    let isWanted = true;
    const stored = new StoredRead(db);
    const read = () => {
      if (isWanted) stored.read(() => readProducts(db, locationId));
    };
    const warm = () => void whenIdle(QUIET_MS, MAX_WAIT_MS).then(read);
    warm();
    const stop = stored.follow(warm);
    return () => {
      isWanted = false;
      stop();
    };
  }, [db, locationId]);
}
