import { expect, it, vi } from 'vitest';
import type { FieldExpectedAsset, FieldWork } from '../../../domain/works/field-work';
import { localCloseMissing } from '../rules/local-close-missing';
import { openPhoneWithCloud } from '../technician-fixture';
import { assetProgress, assetStates, doneAssetIds } from './done-assets';
import { judgeScan } from './judge-scan';
import { resolveScannedAsset } from './resolve-scanned-asset';
import { createScanDebounce } from './scan-debounce';
import { assetsScannedHere } from './scanned-here';
import { assetShortLinkHosts, normalizeCode, scannedCodeOf } from './scanned-code';

const HOSTS = assetShortLinkHosts('https://Api.Trattoria.test:8443/graphql');

it.each([
  ['https://api.trattoria.test:8443/r/Spi001', 'spi001'],
  ['http://api.trattoria.test:8443/r/spi001', null],
  ['https://gino@api.trattoria.test:8443/r/spi001', null],
  ['https://altrove.test/r/spi001', null],
  ['https://api.trattoria.test:8443/spi001', null],
  [' SPI-001 ', 'SPI-001'],
  ['spi:001', null],
  ['123456789012', null],
  ['  ', null],
])('reads "%s" on a label as %s', (text, code) => {
  expect(scannedCodeOf(text, HOSTS)).toBe(code);
});

it('knows what was scanned on this device before the cloud does', () => {
  const phone = openPhoneWithCloud('anna');
  phone.gestures.recordScan({ assetId: 'spi-001', kind: 'CENSUS', method: 'QR', fix: null });
  expect([...assetsScannedHere(phone.db)]).toEqual(['spi-001']);
});

it('takes a pasted link for its code, whatever its host', () => {
  expect(['https://altrove.test/Spi001', 'https://altrove.test/a/spi001', ' spi:1 '].map(normalizeCode)).toEqual([
    'spi001',
    'https://altrove.test/a/spi001',
    'spi:1',
  ]);
  expect(assetShortLinkHosts('graphql')).toEqual([]);
});

const expected = (assetId: string, more: Partial<FieldExpectedAsset> = {}): FieldExpectedAsset => ({
  assetId,
  code: assetId.toUpperCase(),
  shortLinkCode: null,
  productId: null,
  workProductId: null,
  scanned: false,
  destination: null,
  ...more,
});

it('judges a code by the assets that the work expects', () => {
  const assets = [expected('spi-001', { shortLinkCode: 'fri' }), expected('fri', { workProductId: 'line' })];
  const known = { id: 'caf-001', code: 'CAF-001', linkCode: null, productId: null, name: null };
  const findLocal = (code: string) => (code === known.code ? known : null);
  const judge = (text: string, ...done: string[]) =>
    judgeScan(text, { expected: assets, done: new Set(done), findLocal });

  expect(judge('spi-001')).toEqual({ kind: 'open', assetId: 'spi-001', workProductId: null, firstScan: true });
  expect(judge('FRI')).toMatchObject({ assetId: 'spi-001' });
  expect(judge('fri', 'spi-001')).toEqual({ kind: 'warn', reason: 'alreadyRead', assetId: 'spi-001' });
  expect(judge('CAF-001')).toEqual({ kind: 'warn', reason: 'otherCustomer', assetId: 'caf-001' });
  expect([judge(' '), judge('caf-001')]).toEqual(Array(2).fill({ kind: 'warn', reason: 'unknown' }));
});

it('sees the assets as the cloud does when the work is closed', () => {
  const field = (fieldId: string, kind: string, required = true) => ({ fieldId, kind, required, answer: null });
  const answered = (assetId: string, workProductId: string | null, ...fieldIds: string[]) => ({
    assetId,
    workProductId,
    checklist: { fields: fieldIds.map((fieldId) => ({ fieldId, answer: { value: 'yes' } })) },
  });
  const clean = { perAsset: true, workProductIds: ['clean'] };
  const work = {
    kind: 'TASK',
    checklists: [
      { ...clean, checklist: { fields: [field('1', 'YES_NO'), field('2', 'TEXT', false), field('3', 'SIGNATURE')] } },
      // Asked once about the whole work, and of no asset.
      { perAsset: false, workProductIds: ['carry'], checklist: { fields: [{ ...field('4', 'TEXT'), answer: {} }] } },
    ],
    assetChecklists: [
      answered('unread', 'clean', '1', '3'),
      answered('unanswered', 'clean', '2'),
      answered('elsewhere', 'carry', '1', '3'),
      answered('unsigned', 'clean', '1'),
      answered('done', 'clean', '1', '3'),
      answered('twice', 'clean', '1', '3'),
    ],
    expectedAssets: [
      expected('unread', { workProductId: 'clean' }),
      ...['unanswered', 'elsewhere', 'unsigned', 'done', 'twice'].map((assetId) =>
        expected(assetId, { workProductId: 'clean', scanned: true }),
      ),
      expected('twice', { workProductId: 'carry' }),
      expected('carried', { workProductId: 'carry', scanned: true }),
      expected('free', { scanned: true }),
    ],
  } as unknown as FieldWork;
  expect(Object.fromEntries(assetStates(work))).toEqual({
    unread: 'unread',
    unanswered: 'unanswered',
    elsewhere: 'unanswered',
    unsigned: 'unsigned',
    done: 'done',
    twice: 'unread',
    carried: 'done',
    free: 'done',
  });
  expect(assetProgress(work.expectedAssets.slice(6), doneAssetIds(work))).toEqual({
    done: 2,
    expected: 3,
    missing: ['TWICE'],
  });
  expect(localCloseMissing(work)).toEqual(['answers']);
  expect(localCloseMissing({ ...work, expectedAssets: [] })).toEqual([]);
});

it('asks the cloud only about a code that this device doesn’t know', async () => {
  const known = { id: 'a', code: 'A', linkCode: 'a1', productId: null, name: 'Spina' };
  const asset = { id: 'b', code: 'B', productId: null, name: 'Frigo', otherCustomer: true, archived: false };
  const findLocal = (code: string) => (code === 'A' ? known : null);
  const assetByCode = vi.fn(async (code: string) => {
    if (code === 'cut') throw new TypeError('Network request failed');
    return code === 'B' ? asset : null;
  });
  const resolve = (code: string, online = true) => resolveScannedAsset(code, { findLocal, online, assetByCode });

  const local = { id: 'a', code: 'A', productId: null, name: 'Spina', otherCustomer: false, archived: false };
  expect(await resolve('A')).toEqual({ kind: 'asset', asset: local });
  expect(await resolve('B', false)).toEqual({ kind: 'unknownOffline' });
  expect(assetByCode).not.toHaveBeenCalled();
  expect(await resolve('B')).toEqual({ kind: 'asset', asset });
  expect([await resolve('C'), await resolve('cut')]).toEqual([{ kind: 'notAsset' }, { kind: 'unknownOffline' }]);
});

it('uses a label that stays in front of the camera once', () => {
  let now = 0;
  const { accept } = createScanDebounce(() => now);
  const acceptedAt = (time: number, code = 'A', paused = false) => {
    now = time;
    return accept(code, paused);
  };
  expect([0, 1500, 3000, 5100].map((time) => acceptedAt(time))).toEqual([true, false, false, true]);
  expect(acceptedAt(7000, 'A', true)).toBe(false);
  expect([acceptedAt(7200), acceptedAt(7300, 'B'), acceptedAt(7400)]).toEqual([true, true, true]);
});
