import { useEffect, useLayoutEffect, useMemo, useState } from 'react';
import { noTillHasVoices } from '../../accounts/access/side-menu-voices';
import { workMenuOf } from '../../accounts/access/work-menu';
import { BarSourcesBinding } from '../../accounts/bar/bar-sources';
import { onCloudReturn } from '../../api/cloud-line';
import { subscribeToForeground } from '../../platform/foreground/subscribe-to-foreground';
import { PosNavigation } from '../../shell/pos-navigation';
import { tillCan } from '../../store/permissions/till-gate';
import { useObserved } from '../../ui/kit/observed';
import { useLocalReminders } from '../../works/data/notify/use-local-reminders';
import type { Workplace } from '../../works/data/notify/work-notifications';
import { useFieldWorksPull } from '../../works/data/pull/use-field-works-pull';
import { BarStatus } from '../root/bar-status';
import { TillProvider, useTill } from '../../ui/navigation/till';
import { useStored } from '../../ui/use-stored';
import { ErrorCatcher } from '../../ui/pages/error-catcher';
import { ClosedPlaces } from '../root/rights/closed-places';
import { useWarmScreens } from '../root/till/use-warm-screens';
import { EntryPage } from './entry-page';
import { NoTillEntry, type EntryOptions } from './no-till-entry';
import { NO_TILL_SCREENS, NoTillMenu, NoTillWorkplace } from './no-till-screens';

interface NoTillAppProps extends Omit<EntryOptions, 'stack'> {
  onExitSession: () => void;
  onLogout: () => void;
  onWorkplace: (place: Workplace | null) => void;
}

/** The app of somebody who works with customers, documents or in the field, and has no till. */
export function NoTillApp({ onExitSession, onLogout, onWorkplace, ...options }: NoTillAppProps) {
  const stack = useTill();
  const [entry] = useState(() => new NoTillEntry({ stack, ...options }));
  const state = useObserved(entry.shown);
  useEffect(() => {
    void entry.start();
    const stops = [subscribeToForeground(() => void entry.renew()), onCloudReturn(() => void entry.renew())];
    return () => {
      for (const stop of stops) stop();
      entry.stop();
    };
  }, [entry]);

  const { location } = state;
  const here = location?.id ?? '';
  const till = useMemo(() => ({ ...stack, locationId: here }), [stack, here]);
  const workplaceId = state.step === 'inside' ? (location?.id ?? null) : null;
  useFieldWorksPull(workplaceId);
  useLocalReminders(workplaceId);
  useWarmScreens();
  // Before a tap on a notification looks for its way.
  useLayoutEffect(() => {
    onWorkplace(workplaceId === null ? null : { locationId: workplaceId, goTo: (to) => void entry.enter(to) });
    return () => onWorkplace(null);
  }, [entry, workplaceId, onWorkplace]);
  const work = workMenuOf(options.access.access);
  const hasWork = useStored(
    (db) =>
      noTillHasVoices(
        { works: work.open, checklists: work.checklists },
        (key) => here !== '' && tillCan(db, here, key),
      ),
    [here, work.open, work.checklists],
  );
  if (state.step !== 'inside' || !location || !hasWork) {
    return (
      <EntryPage
        state={state}
        onChoose={entry.enter}
        onElsewhere={entry.choose}
        onRetry={entry.start}
        onLogout={onLogout}
      />
    );
  }
  return (
    <TillProvider value={till}>
      <NoTillWorkplace value={{ location, work }}>
        <BarSourcesBinding context={location.name} workLocationId={location.id} />
        <PosNavigation
          screens={NO_TILL_SCREENS}
          menu={NoTillMenu}
          barStatus={<BarStatus />}
          onExitSession={onExitSession}
        />
        <ErrorCatcher what="permessi">
          <ClosedPlaces />
        </ErrorCatcher>
      </NoTillWorkplace>
    </TillProvider>
  );
}
