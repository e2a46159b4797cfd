import { log } from '../../platform/log';
import { posNavigationRef } from '../../ui/navigation/pos-navigation-ref';
import type { RegisterParams } from '../../ui/routes/route-params';

/** Opens the register on what `orderToOpen` answers, which is asked only when there is a register to open. */
export function openRegister(orderToOpen: () => RegisterParams, onNavigated: () => void): void {
  if (!posNavigationRef.isReady()) return log.warn('chiamate: navigatore non pronto, nessun ordine aperto');
  const params = orderToOpen();
  onNavigated();
  posNavigationRef.navigate('Service', { screen: 'Register', params });
}
