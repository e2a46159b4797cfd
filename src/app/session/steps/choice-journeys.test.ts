import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { startStaffedTill } from '../../../accounts/access/linked-staff-fixture';
import { hostRequests } from '../../../accounts/authorize/authorize';
import { log } from '../../../platform/log';
import { atEachStatement } from '../../../store/db/failing-disk-fixture';
import { openTillDb } from '../../../store/db/open-till';
import { writeActivePermissions } from '../../../store/permissions/active-permissions';
import { deviceWasTill, isSavedTill, saveSession, type TillSession } from '../../../store/session/till-session';
import {
  readLastTakenOverAt,
  readReceiptsTakenOverAt,
  readTerminalClaimLost,
  writeTerminalClaimLost,
} from '../../../store/settings/session-choice';
import { SETTING_KEYS } from '../../../store/settings/setting-keys';
import { readSetting } from '../../../store/settings/settings';
import { NO_DEVICES } from '../../../links/till-devices';
import { readLocationOffer } from '../choice/location-offer';
import { currentObjection } from '../opened/objections';
import { askAgain, beginChoice } from './begin-choice';
import { choose } from './choose-device';
import { syncCatalogWithinBudget } from './catalogue-download';
import { chooseBusiness, chooseLocation, renewOffer } from './choose-place';
import { confirmChoice } from './confirm-choice';
import { answerInUse } from './enter-till';
import { SessionChooser } from './session-chooser';

const SALA = 'porto-cassa-1';
const BAR = 'porto-cassa-2';
const MENU = 'menu-ristorante';

let till: Awaited<ReturnType<typeof startStaffedTill>>;
beforeEach(async () => {
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(log, level).mockReturnValue();
  till = await startStaffedTill();
  hostRequests(till.db, null);
  till.accounts.setActive((await till.link('marta')).userId);
});
afterEach(() => {
  vi.useRealTimers();
  return till.world.stop();
});

const cloud = () => till.world.cloud.state;
const holderOf = (terminalId: string) => cloud().terminals.get(terminalId)?.claim?.deviceLabel;

function openScreen(autoConfirm = true) {
  const host = { access: null, onReady: vi.fn<(session: TillSession) => void>(), onNoTill: vi.fn() };
  const chooser = new SessionChooser(till.db, NO_DEVICES, autoConfirm, host);
  return { chooser, host, begun: beginChoice(chooser) };
}
const at = (terminalId: string): TillSession => ({ locationId: 'porto', terminalId, menuId: MENU });

const takenBy = (terminalId: string, deviceLabel: string) => {
  const now = new Date().toISOString();
  const claim = { deviceId: deviceLabel, deviceLabel, claimedAt: now, lastUsedAt: now };
  cloud().terminals.put({ ...cloud().terminals.get(terminalId)!, claim });
};

const cutOff = () => till.world.faults.atRandom({ rate: 1, seed: 1, faults: [{ kind: 'cut' }] });

/** The device was a till before, and knows its catalogue. */
async function workedAs(terminalId: string) {
  await openScreen(false).begun;
  saveSession(till.db, at(terminalId));
}

describe('a new device', () => {
  it('opens by itself where there is one of everything, and learns which printer takes which kitchen', async () => {
    cloud().grants.delete('marta-boccadasse');
    cloud().terminals.delete(BAR);
    cloud().menus.delete('menu-bar');
    const { host, begun } = openScreen();
    await begun;
    expect(host.onReady.mock.calls).toEqual([[at(SALA)]]);
    expect(holderOf(SALA)).toBe('Android');
    await vi.waitFor(() => expect(readSetting(till.db, SETTING_KEYS.routingSyncedAt)).not.toBeNull());
  });

  it.each([
    ['nobody had', null, false],
    ['another device had, silent for two days', 2 * 86_400_000, true],
  ])('expects receipts of others only at a till that %s', async (_whose, silentMs, expected) => {
    if (silentMs !== null) {
      takenBy(SALA, 'Tablet vecchio');
      const { claim, ...terminal } = cloud().terminals.get(SALA)!;
      const lastUsedAt = new Date(Date.now() - silentMs).toISOString();
      cloud().terminals.put({ ...terminal, claim: { ...claim!, lastUsedAt } });
    }
    cloud().grants.delete('marta-boccadasse');
    cloud().terminals.delete(BAR);
    cloud().menus.delete('menu-bar');
    await openScreen().begun;
    expect([holderOf(SALA), readLastTakenOverAt(till.db) !== null]).toEqual(['Android', expected]);
  });

  it('asks again for all that it couldn’t read while the cloud was away', async () => {
    cutOff();
    const { chooser, begun } = openScreen();
    await begun;
    expect(chooser.view).toMatchObject({ needsCloud: true, noTillAt: null });
    till.world.faults.stop();
    await askAgain(chooser);
    expect(chooser.view.needsCloud).toBe(false);
    expect(chooser.state.offer.tills.map(({ id }) => id)).toEqual([SALA, BAR]);
  });

  it('asks before it takes a till from another device', async () => {
    const { chooser, host, begun } = openScreen();
    await begun;
    takenBy(BAR, 'Sunmi T2');
    choose(chooser, 'till', BAR);
    choose(chooser, 'menu', MENU);
    await confirmChoice(chooser);
    expect(chooser.state.question?.prompt).toMatchObject({ title: 'Cassa bar è in uso', device: 'Sunmi T2' });

    till.world.faults.next({ kind: 'cut' }, 'PosClaimTerminal');
    await answerInUse(chooser, 'take_over');
    expect(chooser.state.takeOverError).toMatch(/^Non riesco a prendere la cassa/);
    expect(deviceWasTill(till.db)).toBe(false);

    await answerInUse(chooser, 'take_over');
    expect(host.onReady).toHaveBeenCalledWith(at(BAR));
    expect(holderOf(BAR)).toBe('Android');
  });

  it('doesn’t open a till that was given up for another before anybody had signed or the cloud had answered', async () => {
    const { chooser, host, begun } = openScreen();
    await begun;
    choose(chooser, 'till', BAR);
    choose(chooser, 'menu', MENU);
    const signing = confirmChoice(chooser);
    choose(chooser, 'till', SALA);
    await signing;
    expect(holderOf(BAR)).toBeUndefined();

    till.world.faults.next({ kind: 'late', ms: 200 }, 'PosClaimTerminal');
    const claiming = confirmChoice(chooser);
    await vi.waitFor(() => expect(chooser.state.busy).toBe(true), { interval: 10 });
    choose(chooser, 'till', BAR);
    await claiming;
    expect([host.onReady.mock.calls, chooser.view.confirmReason]).toEqual([[], null]);
  });
});

it.each([
  ['that somebody opens', BAR],
  ['that opens by itself', SALA],
])('says that a till %s can’t be saved, and lets it be tried again', async (_which, terminalId) => {
  await workedAs(terminalId);
  till.db.exec(`CREATE TRIGGER full BEFORE INSERT ON local_setting BEGIN SELECT RAISE(ABORT, 'disk full'); END`);
  const { chooser, host, begun } = openScreen();
  if (terminalId === SALA) await begun;
  expect(chooser.state.message).toBe(terminalId === SALA ? 'La cassa non si è aperta: disk full' : null);
  const open = () => chooser.run('Apri la cassa', () => confirmChoice(chooser));
  await open();
  expect(chooser.state.message).toBe('Apri la cassa non riuscito: disk full');
  till.db.exec('DROP TRIGGER full');
  await open();
  expect(host.onReady).toHaveBeenCalledWith(at(terminalId));
});

it('opens the hub in the morning whichever statement the disk refuses, by itself or with a tap', async () => {
  await workedAs(SALA);
  cutOff();
  const known = ['local_setting', 'catalog_entity'].map((table) => ({
    table,
    rows: till.db.all(`SELECT * FROM ${table}`),
  }));
  const begun: Promise<void>[] = [];
  await atEachStatement(2, async (disk) => {
    const db = openTillDb(':memory:', undefined, disk.open);
    for (const { table, rows } of known) {
      for (const row of rows) {
        const columns = Object.keys(row);
        const sql = `INSERT OR REPLACE INTO ${table} (${columns.join()}) VALUES (${columns.map(() => '?').join()})`;
        db.run(sql, Object.values(row) as string[]);
      }
    }
    const host = { access: null, onReady: vi.fn<(session: TillSession) => void>(), onNoTill: vi.fn() };
    const chooser = new SessionChooser(db, NO_DEVICES, true, host);
    return async () => {
      begun.push(beginChoice(chooser));
      if (!chooser.hasLeft) await chooser.run('Apri la cassa', () => confirmChoice(chooser));
      expect([host.onReady.mock.calls, isSavedTill(db, at(SALA))]).toEqual([[[at(SALA)]], true]);
    };
  });
  await Promise.all(begun);
});

it('shows the tills of a catalogue that came too late to wait for, and prints what waited for it', async () => {
  const { faults } = till.world;
  faults.next({ kind: 'cut' }, 'PosCatalog');
  const { chooser, begun } = openScreen();
  await begun;
  expect(chooser.state).toMatchObject({ catalogue: 'failed', offer: { tills: [] } });
  expect(chooser.view.noTillAt).toBeNull();

  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const driven = vi.fn(async () => ({ ok: true }));
  const late = { kind: 'late', ms: 13_000 } as const;
  faults.next(late, 'PosCatalog');
  const onItsWay = vi.spyOn(faults, 'of');
  const sync = syncCatalogWithinBudget(till.db, 'porto', { ...NO_DEVICES, runHubCommandLocally: driven });
  await vi.waitFor(() => expect(onItsWay).toHaveReturnedWith(late), { interval: 5 });
  await vi.advanceTimersByTimeAsync(12_000);
  expect(await sync).toEqual({ status: 'failed', message: 'il server non ha risposto in tempo' });
  await vi.advanceTimersByTimeAsync(1000);
  vi.useRealTimers();
  await vi.waitFor(() => expect(driven).toHaveBeenCalledOnce());
  renewOffer(chooser, readLocationOffer(till.db, 'porto'));
  expect(chooser.state.offer.tills).toHaveLength(2);
});

describe('the next morning', () => {
  it('the hub opens before the cloud has said anything', async () => {
    await workedAs(SALA);
    cutOff();
    const { host } = openScreen();
    expect(host.onReady).toHaveBeenCalledWith(at(SALA));
  });

  it('another till waits for a tap, with or without the network', async () => {
    await workedAs(BAR);
    const early = openScreen();
    expect([early.chooser.view.resumes, early.host.onReady.mock.calls]).toEqual([true, []]);
    await confirmChoice(early.chooser);
    expect(early.host.onReady).toHaveBeenCalledWith(at(BAR));
    await vi.waitFor(() => expect(holderOf(BAR)).toBe('Android'));

    cutOff();
    const offline = openScreen();
    await offline.begun;
    expect(offline.chooser.state).toMatchObject({ loading: false, online: false });
    await confirmChoice(offline.chooser);
    expect(offline.host.onReady).toHaveBeenCalledWith(at(BAR));
  });

  it('whoever has lost the hub hears that, and isn’t asked to take it back', async () => {
    cloud().grants.delete('marta-boccadasse');
    cloud().terminals.delete(BAR);
    cloud().menus.delete('menu-bar');
    await workedAs(SALA);
    writeTerminalClaimLost(till.db, true);
    takenBy(SALA, 'Sunmi T2');
    const { chooser, host, begun } = openScreen();
    await begun;
    expect(chooser.state).toMatchObject({ question: null, message: 'Cassa presa da un altro dispositivo.' });
    expect(host.onReady).not.toHaveBeenCalled();
  });

  it.each(['before it is known that', 'while'])(
    'is the till again that another device had taken, for whoever opens it %s the cloud is away',
    async (when) => {
      await workedAs(BAR);
      writeTerminalClaimLost(till.db, true);
      cutOff();
      const { chooser, host, begun } = openScreen();
      if (when === 'while') await begun;
      await confirmChoice(chooser);
      expect(host.onReady).toHaveBeenCalledWith(at(BAR));
      await begun;
      expect([readTerminalClaimLost(till.db), readReceiptsTakenOverAt(till.db)]).toEqual([false, expect.any(String)]);
    },
  );

  it('somebody who may only have a handheld chooses its till after one wait for a cloud that says nothing', async () => {
    await workedAs(BAR);
    writeActivePermissions(till.db, 'porto', ['order.read'], '');
    till.world.faults.atRandom({ rate: 1, seed: 1, faults: [{ kind: 'stalled' }] });
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    const { chooser } = openScreen();
    expect(chooser.view.resumes).toBe(false);
    await vi.advanceTimersByTimeAsync(12_000);
    expect(chooser.state.loading).toBe(false);
  });

  it('the cloud still has its say about a till that opened without it', async () => {
    await workedAs(SALA);
    takenBy(SALA, 'Sunmi T2');
    const { begun } = openScreen();
    await begun;
    await vi.waitFor(() =>
      expect(currentObjection()).toMatchObject({ kind: 'inUse', holder: { deviceLabel: 'Sunmi T2', fiscalHub: true } }),
    );
    // Until that is settled it doesn't open by itself again.
    expect(openScreen().host.onReady).not.toHaveBeenCalled();
  });

  it('leaves a till that is no more', async () => {
    await workedAs(SALA);
    cloud().terminals.delete(SALA);
    const { host, begun } = openScreen();
    await begun;
    expect(host.onReady).toHaveBeenCalled();
    await vi.waitFor(() => expect(currentObjection()).toEqual({ kind: 'over' }));
  });
});

describe('another place', () => {
  beforeEach(() => {
    cloud().businesses.put({ ...cloud().businesses.get('levante')!, id: 'ponente', name: 'Ponente' });
    cloud().locations.put({ ...cloud().locations.get('porto')!, id: 'savona', businessId: 'ponente', name: 'Savona' });
    const grant = cloud().grants.get('marta-porto')!;
    cloud().grants.put({ ...grant, id: 'marta-savona', businessId: 'ponente', locationId: 'savona' });
  });

  it('opens nothing until a move to another business is over', async () => {
    await workedAs(BAR);
    const { chooser, host, begun } = openScreen();
    await begun;
    till.world.faults.next({ kind: 'late', ms: 100 }, 'Locations');
    const moving = chooseBusiness(chooser, 'ponente');
    await chooseLocation(chooser, 'porto');
    choose(chooser, 'till', BAR);
    choose(chooser, 'menu', MENU);
    expect(chooser.view.confirmReason).toBe('Caricamento casse…');
    await confirmChoice(chooser);
    expect(host.onReady).not.toHaveBeenCalled();
    await moving;
    expect(chooser.state).toMatchObject({ businessId: 'ponente', locationId: 'savona' });
    expect([chooser.view.tillsLoading, deviceWasTill(till.db)]).toEqual([false, false]);
  });

  it('ends a till that somebody else has opened while the device was moving', async () => {
    await workedAs(SALA);
    const { chooser, begun } = openScreen(false);
    await begun;
    till.world.faults.next({ kind: 'late', ms: 300 }, 'Locations');
    const moving = chooseBusiness(chooser, 'ponente');
    chooser.leave();
    const next = openScreen();
    expect(next.host.onReady).toHaveBeenCalledWith(at(SALA));
    await Promise.all([next.begun, moving]);
    expect([deviceWasTill(till.db), currentObjection()]).toEqual([false, { kind: 'over' }]);
  });

  it.each([SALA, BAR])(
    'is no place for %s because of one who has left, while others work there',
    async (terminalId) => {
      await till.link('luca');
      await workedAs(terminalId);
      for (const id of ['marta-porto', 'marta-boccadasse']) cloud().grants.delete(id);
      await openScreen().begun;
      expect(isSavedTill(till.db, at(terminalId))).toBe(true);
      expect(till.accounts.getSnapshot().locked).toBe(true);
    },
  );

  it('offers the tills of the location chosen last, whichever answer comes last', async () => {
    const { chooser, begun } = openScreen();
    await begun;
    till.world.faults.next({ kind: 'late', ms: 150 }, 'PosAccess');
    await Promise.all([chooseLocation(chooser, 'boccadasse'), chooseLocation(chooser, 'porto')]);
    expect(chooser.state.locationId).toBe('porto');
    expect(chooser.state.offer.tills.map(({ id }) => id)).toEqual([SALA, BAR]);
  });

  it('keeps nobody waiting twice for a cloud that says nothing', async () => {
    const { chooser, begun } = openScreen();
    await begun;
    till.world.faults.atRandom({ rate: 1, seed: 1, faults: [{ kind: 'stalled' }] });
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    const chosen = chooseLocation(chooser, 'boccadasse');
    await vi.advanceTimersByTimeAsync(12_000);
    await chosen;
    expect(chooser.state).toMatchObject({ locationId: 'boccadasse', catalogue: 'failed', tillsAwaited: false });
    expect(chooser.view.confirmReason).toMatch(/^Nessuna cassa in memoria/);
  });

  it('is chosen when the saved one is gone', async () => {
    await workedAs(BAR);
    cloud().grants.delete('marta-porto');
    const { chooser, begun } = openScreen();
    await begun;
    expect(chooser.state).toMatchObject({
      locationId: 'boccadasse',
      locationGone: false,
      tillId: 'boccadasse-cassa-1',
    });
  });
});
