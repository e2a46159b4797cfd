import { expect, it } from 'vitest';
import {
  refusedDocumentCheck,
  refusedDocumentOutcome,
  refusedDocumentReason,
  type HealthAfterRefusal,
  type RefusalCheck,
} from './refused-document';

type Fate = RefusalCheck['fate'];

it.each<[outcome: string, fate: Fate, health: HealthAfterRefusal, requeuesSoFar: number]>([
  ['needs_check', 'changed', 'ready', 0],
  ['needs_check', 'unknown', 'not_ready', 0],
  ['needs_check', 'unchanged', 'unreadable', 0],
  ['needs_check', 'unchecked', 'not_ready', 0],
  ['failed', 'unchecked', 'ready', 0],
  ['failed', 'unchanged', 'not_read', 0],
  ['requeue', 'unchanged', 'not_ready', 2],
  ['failed', 'unchanged', 'not_ready', 3],
])('%s: last document %s, printer %s, after %i requeues', (outcome, fate, health, requeuesSoFar) => {
  const check = { fate, before: null, after: null } as RefusalCheck;
  expect(refusedDocumentOutcome({ check, health, requeuesSoFar })).toBe(outcome);
});

it('tells whoever looks at the paper which numbers to look for', async () => {
  const documentAfterRefusal = async () => ({ fate: 'changed', before: '41', after: null }) as const;
  const check = await refusedDocumentCheck('ditron', { documentAfterRefusal });
  expect(refusedDocumentReason(undefined, check, 'ready')).toBe(
    'rifiutato dalla RT — dopo il rifiuto la RT ha un documento nuovo (ultimo documento prima: 41, dopo: non letto): potrebbe averlo emesso: controlla se è uscito prima di ristamparlo',
  );
  expect((await refusedDocumentCheck('epson', { documentAfterRefusal })).fate).toBe('unchecked');
});
