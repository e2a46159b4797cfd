import { expect, it } from 'vitest';
import { replaceCatalog } from '../store/catalogue/catalogue-store';
import { newTillDb } from '../store/orders/order-fixtures';
import { writeSessionChoice } from '../store/settings/session-choice';
import { readItems } from '../store/orders/work-order-item';
import { queuedGestures } from '../sync/gestures/gesture-fixtures';
import { createOrderFor } from './create-order-for';

it('opens an order as this till does', () => {
  const db = newTillDb();
  const opened = (people: number, channel: 'delivery' | null = null) => {
    const id = createOrderFor(db, { locationId: 'trattoria', tableId: null, people, channel });
    return {
      command: queuedGestures(db, id)[0],
      lines: readItems(db, id).map(({ name, quantity }) => [name, quantity]),
    };
  };
  expect(opened(2).command).not.toHaveProperty('terminalId');
  writeSessionChoice(db, { locationId: 'trattoria', terminalId: 'till', menuId: 'menu' });
  const cover = { id: 'coperto', name: 'Coperto', priceCents: 0, vatRatePercent: 10 };
  replaceCatalog(db, 'cover', 'trattoria', [{ id: cover.id, payload: cover }], '');
  expect(opened(3)).toMatchObject({
    command: { channel: 'dine_in', people: 3, terminalId: 'till' },
    lines: [['Coperto', 3]],
  });
  expect(opened(0, 'delivery')).toMatchObject({ command: { channel: 'delivery' }, lines: [] });
});
