import { useEffect, useLayoutEffect, useState } from 'react';
import { onCloudReturn } from '../../../api/cloud-line';
import type { TillDevices } from '../../../links/till-devices';
import type { LocalDb } from '../../../store/local-db';
import { useObserved } from '../../../ui/kit/observed';
import { useStored } from '../../../ui/use-stored';
import { readLocationOffer } from '../choice/location-offer';
import { askAgain, beginChoice } from '../steps/begin-choice';
import { renewOffer } from '../steps/choose-place';
import { SessionChooser, type ChooserHost, type ChooserState } from '../steps/session-chooser';

/** One choice for the life of the screen. */
export function useSessionChooser(
  db: LocalDb,
  devices: TillDevices,
  autoConfirm: boolean,
  host: ChooserHost,
): [SessionChooser, ChooserState] {
  const [chooser] = useState(() => new SessionChooser(db, devices, autoConfirm, host));
  useLayoutEffect(() => chooser.serve(host));
  useLayoutEffect(() => {
    void beginChoice(chooser);
    chooser.set({ hasBegun: true });
    return () => chooser.leave();
  }, [chooser]);
  useEffect(() => onCloudReturn(() => void askAgain(chooser)), [chooser]);
  const state = useObserved(chooser.shown);
  const offer = useStored((at) => readLocationOffer(at, state.locationId), [state.locationId]);
  useEffect(() => renewOffer(chooser, offer), [chooser, offer]);
  return [chooser, state];
}
