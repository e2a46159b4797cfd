import { expect, it, vi } from 'vitest';
import { executorAs } from '../../../dev/cloud/executor-as';
import { log } from '../../platform/log';
import { recognizeCaller } from '../../store/calls/callers';
import { writeSessionChoice } from '../../store/settings/session-choice';
import { openTillWithCloud } from '../../sync/send/till-fixture';
import { lookUpAgain, refreshCallers } from './callers-lists';

it('knows a guest who was written down on another till after the phone was linked', async () => {
  vi.spyOn(log, 'info').mockReturnValue();
  const { db, cloud } = openTillWithCloud();
  const executor = executorAs(cloud, 'marta');
  writeSessionChoice(db, { locationId: 'porto', terminalId: 'porto-cassa-1', menuId: 'menu' });
  await refreshCallers(executor, db);

  const [customer] = cloud.state.customers;
  const [contact] = cloud.state.contacts;
  cloud.state.customers.put({ ...customer!, id: 'new', companyName: null, firstName: 'Ada', lastName: 'Neri' });
  cloud.state.contacts.put({ ...contact!, id: 'new', customerId: 'new', phone: '333 1234567', addressId: null });
  const name = () => recognizeCaller(db, 'porto', '+39 3331234567').displayName;
  expect(name()).toBeNull();
  await lookUpAgain(executor, db, '+39 3331234567');
  expect(name()).toBe('Ada Neri');
});
