import type { TextInputProps } from 'react-native';
import { deviceWasTill } from '../../store/session/till-session';
import { isHandheldDevice } from '../../store/settings/session-choice';
import { useStored } from '../../ui/use-stored';

type Autofill = Pick<TextInputProps, 'autoComplete' | 'importantForAutofill'>;

const INVITED: Autofill = { autoComplete: 'current-password' };
const KEPT_OUT: Autofill = { autoComplete: 'off', importantForAutofill: 'no' };

/** Many people stand at a till: a password that it offered to keep would be typed for whoever comes next. */
export const usePasswordAutofill = (): Autofill =>
  useStored((db) => deviceWasTill(db) && !isHandheldDevice(db)) ? KEPT_OUT : INVITED;
