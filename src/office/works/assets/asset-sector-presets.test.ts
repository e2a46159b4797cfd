import { expect, test } from 'vitest';
import type { ChecklistModel } from '../checklists/checklist-model';
import { CHECKLIST_MODEL_SECTORS } from '../checklists/checklist-model-sectors';
import { PORTABLE_TOILET_SERVICE } from '../checklists/starter-checklists';
import { composeWorkReport } from '../../../domain/works/report/work-report';
import { ASSET_SECTOR_PRESETS } from './asset-sector-presets';

const delivery = CHECKLIST_MODEL_SECTORS.flatMap(({ models }) => models).find(({ name }) => name === 'Consegna')!;

test('no two types of asset number their assets alike', () => {
  const codes = ASSET_SECTOR_PRESETS.flatMap(({ types }) => types.flatMap(({ code }) => code ?? []));
  expect(new Set(codes).size).toBe(codes.length);
});

test('every number that is asked for gets into the report', () => {
  const starters = ASSET_SECTOR_PRESETS.flatMap(({ starterChecklist }) => starterChecklist ?? []);
  const models = [...starters, ...CHECKLIST_MODEL_SECTORS.flatMap((sector) => sector.models)];
  for (const { kind, reportPhrases } of models.flatMap(({ fields }) => fields)) {
    if (kind === 'number') expect(reportPhrases?.number).toContain('{numero}');
  }
});

const reportOfYes = ({ fields }: ChecklistModel) => {
  const { label, kind, reportPhrases = {} } = fields[0]!;
  const answers = ['WC-001', 'WC-002'].map((assetCode) => ({ assetCode, value: 'yes' }));
  return composeWorkReport([{ label, kind, unit: null, phrases: reportPhrases, answers }], []);
};

test('a service counts the assets, a delivery names them', () => {
  expect(reportOfYes(PORTABLE_TOILET_SERVICE)).toBe('Svuotamento eseguito. (2 beni)');
  expect(reportOfYes(delivery)).toMatch(/^WC-001, WC-002: /);
});
