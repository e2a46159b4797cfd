import { expect, it, vi } from 'vitest';
import { decodeEscPos } from '../../devices/ticket-printer/decode-escpos';

const sent = vi.hoisted(() => [] as string[]);
vi.mock('react-native', () => ({
  NativeModules: {
    SunmiPrinterLibrary: {
      connect: async () => true,
      printerInit: async () => true,
      sendRAWData: async (base64: string) => void sent.push(base64),
    },
  },
}));
vi.mock('../../../src/platform/device-facts/is-sunmi', () => ({ isSunmi: true }));

it('opens the drawer of a Sunmi till', async () => {
  const { openSunmiCashDrawer } = await import('../../../src/printers/transports/sunmi');
  openSunmiCashDrawer();
  await vi.waitFor(() => expect(sent).toHaveLength(1));
  expect(decodeEscPos(Buffer.from(sent[0]!, 'base64'))).toEqual([{ lines: [], drawerOpened: true }]);
});
