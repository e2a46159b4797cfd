import { expect, it, vi } from 'vitest';
import { customerDisplayDevice } from '../../../src/platform/customer-display/index';
import { CUSTOMER_DISPLAY_COMPONENT } from '../../../src/platform/customer-display/customer-display';
import { DeviceEventEmitter } from './native-side';

it('shows the guests their screen again when Android has drawn the app anew', async () => {
  const shown: string[] = [];
  DeviceEventEmitter.addListener('shown', (component: string) => shown.push(component));
  customerDisplayDevice.start();
  customerDisplayDevice.start();
  await vi.waitFor(() => expect(shown).toEqual([CUSTOMER_DISPLAY_COMPONENT, CUSTOMER_DISPLAY_COMPONENT]));
});
