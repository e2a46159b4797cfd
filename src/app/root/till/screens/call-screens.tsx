import { CallsScreen } from '../../../../calls/history/calls-screen';
import type { PosScreens, ScreenProps } from '../../../../ui/routes/pos-screens';
import { useLocalStack } from '../../local-stack-context';

function Calls({ locationId }: ScreenProps['Calls']) {
  const { db, engine } = useLocalStack();
  return <CallsScreen db={db} engine={engine} locationId={locationId} />;
}

export const CALL_SCREENS = { Calls } satisfies PosScreens;
