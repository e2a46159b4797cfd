import { useEffect } from 'react';
import { readProducts } from '../../store/catalogue/readers/products';
import type { LocalDb } from '../../store/local-db';
import { whenIdle } from '../../ui/kit/user-activity';
import { useCatalogVersion } from '../../ui/use-catalog-version';

const QUIET_MS = 500;
const MAX_WAIT_MS = 10_000;

/**
 * Reads the menu as soon as nobody touches the till. With thousands of products, whoever opens the first register after a
 * start would have to wait for it.
 */
export function useWarmMenu(db: LocalDb, locationId: string): void {
  const version = useCatalogVersion();
  useEffect(() => {
    let isWanted = true;
    void whenIdle(QUIET_MS, MAX_WAIT_MS).then(() => isWanted && readProducts(db, locationId));
    return () => {
      isWanted = false;
    };
  }, [db, locationId, version]);
}
