import { NativeModules } from 'react-native';
import type { CustomSerial } from './custom-serial';

/** Null on a device without such a port. */
export const customSerial = (NativeModules.CustomSerial ?? null) as CustomSerial | null;
