import { useEffect } from 'react';
import { customerListViewWithContacts } from '../../store/customers/search/contact-search';
import { whenIdle } from '../../ui/kit/user-activity';
import { useTill } from '../../ui/navigation/till';

const QUIET_MS = 2000;
const NOBODY = 'qzxwqzxw';

/** Looks for nobody while nobody touches the till: the first search after a start takes twice as long as the others. */
export function useWarmCustomers(): void {
  const { db, locationId } = useTill();
  useEffect(() => {
    let isWanted = true;
    void whenIdle(QUIET_MS, Infinity).then(() => {
      if (isWanted) customerListViewWithContacts(db, locationId, NOBODY);
    });
    return () => void (isWanted = false);
  }, [db, locationId]);
}
