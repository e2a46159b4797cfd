import { useState } from 'react';
import { useTillAccounts } from '../../../accounts/session/linked-accounts/till-accounts';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { PosDialog } from '../../../ui/kit/surfaces/pos-dialog';
import { closePages } from '../../../ui/navigation/close-pages';
import { useFrontPage } from '../../../ui/navigation/front-route';
import { useTill } from '../../../ui/navigation/till';
import type { RouteName } from '../../../ui/routes/route-params';
import { ROUTES } from '../../../ui/routes/routes';
import { useStored } from '../../../ui/use-stored';
import { closedPlaces, openPlaces, placeOf } from './open-places';

const NONE: ReadonlySet<RouteName> = new Set();

/**
 * Rights are read again while people work. They stay where they are; only a page that they may no longer see goes, once
 * they know why, and after it has asked about what isn't saved.
 */
export function ClosedPlaces() {
  const { locationId } = useTill();
  const userId = useTillAccounts().active?.userId;
  const open = useStored((db) => openPlaces(db, locationId), [locationId]);
  const [last, setLast] = useState({ userId, open, closed: NONE });
  if (last.open !== open || last.userId !== userId) {
    // What the one before could see is nothing that somebody else has lost.
    setLast({ userId, open, closed: last.userId === userId ? closedPlaces(last.open, last.closed, open) : NONE });
  }
  const page = useFrontPage();
  const isClosed = (name: RouteName) => last.closed.has(placeOf(name)!);
  const leave = () => {
    setLast({ ...last, closed: NONE });
    closePages(isClosed);
  };
  return (
    <PosDialog
      visible={isClosed(page)}
      title={`«${ROUTES[page].title}» non è più disponibile`}
      text="I tuoi permessi in questa sede sono cambiati."
      onDismiss={leave}
      actions={<PosButton label="Ho capito" color="secondary" onPress={leave} />}
    />
  );
}
