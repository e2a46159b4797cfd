import { createNavigationContainerRef } from '@react-navigation/native';
import type { PosRouteParams } from '../routes/route-params';

/** For code outside screens, such as alerts and incoming calls: it navigates once `isReady()`. */
export const posNavigationRef = createNavigationContainerRef<PosRouteParams>();

export function goBackFromContainer(): void {
  if (posNavigationRef.isReady() && posNavigationRef.canGoBack()) posNavigationRef.goBack();
}
