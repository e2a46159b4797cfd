import { hasPlatformFeatureAsync } from 'expo-device';
import type { Nfc } from './nfc';

export const nfc: Nfc = { isSupported: () => hasPlatformFeatureAsync('android.hardware.nfc') };
