import { CallsScreen } from '../../../../calls/history/calls-screen';
import type { PosScreens, ScreenProps } from '../../../../ui/routes/pos-screens';
import { useTill } from '../../../../ui/navigation/till';

function Calls({ locationId }: ScreenProps['Calls']) {
  const { db, engine } = useTill();
  return <CallsScreen db={db} engine={engine} locationId={locationId} />;
}

export const CALL_SCREENS = { Calls } satisfies PosScreens;
