import { expect, it } from 'vitest';
import { PosReportAssetFaultDocument } from '../../../api/operations/works/assets';
import { openPhoneWithCloud, PORTO } from '../../data/technician-fixture';
import { createReportIds } from './report-ids';

it('tells the office once what was sent twice, and also what was corrected after a lost answer', async () => {
  const { cloud, faults, sender } = openPhoneWithCloud();
  const idOf = createReportIds();
  async function send(reason: string): Promise<void> {
    const report = { assetId: 'spi-001', reason };
    const input = { ...report, id: idOf(report) };
    await sender.execute(PosReportAssetFaultDocument, { locationId: PORTO, input }).catch(() => {});
  }
  faults.next({ kind: 'lost' }, 'PosReportAssetFault');
  await send('È sporco');
  await send('È sporco');
  await send('È rotto');
  expect([...cloud.state.assetFaults].map(({ reason }) => reason)).toEqual(['È sporco', 'È rotto']);
});
