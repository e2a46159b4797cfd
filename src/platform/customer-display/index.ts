import { NativeModules } from 'react-native';
import type { CustomerDisplay } from './customer-display';

/** The app's own module (dev/android). */
const native = NativeModules.CustomerDisplay as CustomerDisplay | null;

export const customerDisplayDevice: CustomerDisplay = { start: () => native?.start() };
