import { resolve } from 'node:path';
import { defineConfig } from 'vitest/config';
import house from '../../../vitest.config.ts';

const NATIVE_HALF =
  /\/(bluetooth|custom-serial|customer-display|discovery|hands-free|sunmi-printer|tcp)\/index(\.node)?$/;
const SERIAL_PORT = /\/custom-printer\/serial-port$/;

/** Where the tests of the house meet Android: the same devices, reached through the till's native modules. */
const android = {
  name: 'android',
  enforce: 'pre',
  resolveId(source) {
    const [, facility] = NATIVE_HALF.exec(source) ?? [];
    if (facility) return resolve(`src/platform/${facility}/index.ts`);
    if (source === 'react-native') return resolve('dev/android/jvm/native-side.ts');
    return SERIAL_PORT.test(source) ? resolve('dev/android/jvm/serial-port.ts') : null;
  },
};

export default defineConfig({
  ...house,
  plugins: [android],
  test: {
    ...house.test,
    projects: undefined,
    // Each file has a virtual machine of its own, which is slow at first. The report marks whoever needed a second try.
    retry: 1,
    maxWorkers: 4,
    globalSetup: 'dev/android/jvm/compile.ts',
    include: [
      'dev/android/jvm/*.jvm.test.ts',
      'dev/devices/door/door.test.ts',
      'src/card/terminal/pay-with-card.test.ts',
      'src/calls/link/phone-connection.test.ts',
      'src/links/lan/lan-link.test.ts',
      'src/printers/fiscal/*/*-adapter.test.ts',
      'src/printers/transports/tcp.test.ts',
    ],
  },
});
