import { createServer } from 'node:http';
import { expect, it } from 'vitest';
import { listen, stopListening } from '../../../dev/devices/listen';
import { networkPrinter } from './config-fixture';
import { CustomAdapter } from './custom/custom-adapter';
import { EpsonAdapter } from './epson/epson-adapter';

it.each([
  ['epson', new EpsonAdapter()],
  ['custom', new CustomAdapter()],
] as const)('waits for a closure that takes longer than a receipt: %s', async (vendor, driver) => {
  const server = createServer((_request, response) => {
    setTimeout(() => response.end('<response success="true" status="0"></response>'), 300);
  });
  const port = await listen(server, null);
  await driver.connect(networkPrinter({ vendor, port, timeoutMs: 100 }));
  expect(await driver.printZReport()).toMatchObject({ success: true });
  await expect(driver.printXReport()).rejects.toThrow();
  await stopListening(server, () => server.closeAllConnections());
});
