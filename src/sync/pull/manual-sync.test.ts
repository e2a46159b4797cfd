import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { createCloud } from '../../../dev/cloud/cloud';
import { osteria } from '../../../dev/cloud/demo/osteria';
import { executorAs } from '../../../dev/cloud/executor-as';
import { GraphqlRequestError, type GraphqlFailure } from '../../api/graphql-executor';
import { loadAtRestKey } from '../../platform/at-rest/at-rest';
import { memoryKeyStore } from '../../platform/key-store/index.node';
import { log } from '../../platform/log';
import { catalogCount } from '../../store/catalogue/catalogue-store';
import type { LocalDb } from '../../store/local-db';
import { newTillDb } from '../../store/orders/order-fixtures';
import { writeSessionChoice } from '../../store/settings/session-choice';
import { setLinkState } from '../link-state';
import { subscribeOrdersTouched } from '../outbox/orders-touched';
import { onManualSync, type LayoutOutcome } from './layout-listeners';
import { refreshFromServer, syncEverything } from './manual-sync';
import { answering, listedOrder } from './pull-fixtures';

const fails = () => {
  throw new Error('no answer within 20000ms');
};
const emptyCatalogue = <Answer extends { menu: object }>(answer: Answer) => ({
  ...answer,
  menu: { ...answer.menu, menus: [] },
  departments: [],
  orderVatRates: [],
  floorsWithTables: [],
  unassignedTables: [],
});

let db: LocalDb;
let stops: (() => void)[];
const kick = vi.fn();
const noteServerReached = vi.fn();
const resumePrintJobs = vi.fn(async () => ({ ok: true }));

beforeEach(async () => {
  vi.clearAllMocks();
  vi.spyOn(log, 'info').mockReturnValue();
  vi.spyOn(log, 'warn').mockReturnValue();
  await loadAtRestKey(memoryKeyStore());
  db = newTillDb();
  stops = [];
});
afterEach(() => {
  for (const stop of stops) stop();
  setLinkState('server');
});

const showLayouts = (...outcomes: LayoutOutcome[]) => {
  stops = outcomes.map((outcome) => onManualSync(() => outcome));
};
const sync = (twists = {}) =>
  syncEverything(db, { kick, noteServerReached }, 'porto', {
    executor: executorAs(createCloud(osteria()), 'marta', twists),
    resumePrintJobs,
  });

describe('a manual sync', () => {
  it.each<[LayoutOutcome[], LayoutOutcome | null]>([
    [[], null],
    [['unchanged'], 'unchanged'],
    [['unchanged', 'applied'], 'applied'],
    [['applied', 'deferred'], 'deferred'],
  ])('brings everything, and tells of screens that say %j: %s', async (outcomes, layout) => {
    showLayouts(...outcomes);
    expect(await sync()).toEqual({ ok: true, hasLists: true, message: null, layout });
    for (const kind of ['product', 'customer', 'contact', 'address', 'deliveryZone'] as const) {
      expect([kind, catalogCount(db, kind, 'porto') > 0]).toEqual([kind, true]);
    }
    expect(kick).toHaveBeenCalled();
    expect(resumePrintJobs).toHaveBeenCalledOnce();
  });

  it.each([
    {
      problem: { PosCatalog: emptyCatalogue },
      message: 'Il server ha risposto un catalogo vuoto: resta quello di prima',
    },
    {
      problem: { PosCatalog: fails },
      message: 'Catalogo non aggiornato: il server non ha risposto in tempo: controlla la rete',
    },
  ])('goes on when the catalogue does not come: $message', async ({ problem, message }) => {
    showLayouts('applied');
    expect(await sync(problem)).toEqual({ ok: false, hasLists: true, message, layout: null });
    expect(resumePrintJobs).not.toHaveBeenCalled();
    expect(catalogCount(db, 'customer', 'porto')).toBeGreaterThan(0);
  });

  it('says nothing of the customers, and resumes printing for new routes alone', async () => {
    writeSessionChoice(db, { locationId: 'porto', terminalId: 'porto-cassa-1', menuId: 'menu' });
    expect(await sync({ PosCatalog: fails, PosCustomers: fails })).toMatchObject({ ok: false, layout: null });
    expect(resumePrintJobs).toHaveBeenCalledOnce();
    // Nobody reads of it, and it is asked for again.
    expect(await sync({ PosCustomers: fails })).toMatchObject({ ok: false, message: null });
    expect(log.warn).toHaveBeenCalledWith('sincronizza: clienti non aggiornati', expect.any(String));
  });

  it.each<[GraphqlFailure, boolean]>([
    [{ code: 'PERMISSION_DENIED' }, true],
    [{ code: 'UNAUTHENTICATED' }, false],
    [{ httpStatus: 401 }, false],
    [{ code: 'THROTTLED' }, false],
    [{ code: 'INTERNAL_SERVER_ERROR' }, false],
  ])('that meets %o is complete: %s', async (failure, ok) => {
    const refuse = () => {
      throw new GraphqlRequestError('no', { serverAnswered: true, ...failure });
    };
    for (const operation of ['PosChannelMenu', 'PosCustomers']) {
      expect([operation, await sync({ [operation]: refuse })]).toMatchObject([operation, { ok }]);
    }
  });
});

it('reads no orders from the cloud for a handheld that has them from its mother till', async () => {
  const { executor, asked } = answering({
    ordersByLocation: { nodes: [listedOrder('order')], hasMore: false, endCursor: null, serverTime: '' },
  });
  setLinkState('mother');
  const touched = vi.fn();
  stops = [subscribeOrdersTouched(touched)];
  await refreshFromServer(db, { kick, noteServerReached }, 'trattoria', executor);
  expect([kick.mock.calls.length, asked.length]).toEqual([1, 0]);
  setLinkState('server');
  await refreshFromServer(db, { kick, noteServerReached }, 'trattoria', executor);
  expect([kick.mock.calls.length, asked.length]).toEqual([2, 1]);
  expect(noteServerReached.mock.calls).toEqual([[true]]);
  expect(touched.mock.calls).toEqual([[['order']]]);
});
