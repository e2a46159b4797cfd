import { NativeModules } from 'react-native';
import type { CustomSerial } from './custom-serial';

/** The app's own module (dev/android). A device without such a port finds none to open. */
export const customSerial = NativeModules.CustomSerial as CustomSerial | null;
