import { expect, onTestFinished } from 'vitest';
import { startDitronPrinter } from '../../dev/devices/ditron-printer/ditron-printer';
import { PARTIES } from '../evening/parties';
import { Waiter } from '../evening/waiter';
import { it } from '../till-page';

const PATIENCE = { timeout: 60_000 };

it('asks whose a printer with another certificate is, and prints what waited', async ({ openTill, world }) => {
  let printer = await startDitronPrinter();
  onTestFinished(() => printer.stop());
  const { fiscalPrinters } = world.cloud.state;
  const { port } = printer;
  fiscalPrinters.put({ ...fiscalPrinters.get('porto-rt')!, vendor: 'Ditron', port });

  const till = await openTill();
  const waiter = new Waiter(till);
  await till.start('marta');
  const printed = () => printer.memory.documents.map(({ receipt }) => receipt.totalCents);
  await waiter.seat(PARTIES[0]!);
  await waiter.tap('Contanti');
  await expect.poll(printed, PATIENCE).toEqual([500]);

  await waiter.seat(PARTIES[1]!);
  await printer.stop();
  await waiter.tap('Contanti');
  printer = await startDitronPrinter({ port, serialNumber: '72MU0099999' });
  await till.text('«Registratore fiscale» è la vostra stampante?').waitFor(PATIENCE);
  expect(printer.batches).toEqual([]);
  await waiter.tap('Non ora', 'Apri il menu', 'Stampanti e hub', 'Controlla', 'Sì, è la nostra');
  await expect.poll(printed, PATIENCE).toEqual([1000]);
  await till.text('Stampanti e documenti: tutto in ordine.').waitFor(PATIENCE);
});
