import { CallsScreen } from '../../../../calls/history/calls-screen';
import type { PosScreens } from '../../../../ui/routes/pos-screens';

export const CALL_SCREENS = { Calls: CallsScreen } satisfies PosScreens;
