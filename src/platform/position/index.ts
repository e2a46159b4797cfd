import { Accuracy, getCurrentPositionAsync, requestForegroundPermissionsAsync } from 'expo-location';
import { fixWithin } from './fix-within';
import type { CurrentFix } from './position';

export const currentFix: CurrentFix = async (limitMs) => {
  // Whoever reads the question takes their time: it doesn't count.
  const permission = await requestForegroundPermissionsAsync().catch(() => null);
  if (!permission?.granted) return null;
  return fixWithin(limitMs, () => getCurrentPositionAsync({ accuracy: Accuracy.Balanced }));
};
