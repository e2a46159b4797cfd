import { expect, it, vi } from 'vitest';
import { GraphqlRequestError } from '../../../api/graphql-executor';
import type { HealthPatch } from '../../stack/print-stack-deps';
import { createRtHealthReporter } from './health-reporter';

/** A cloud that answers when it is told to. */
function cloud() {
  const sent: [printerId: string, patch: HealthPatch][] = [];
  const answers: { accept(): void; refuse(error: Error): void }[] = [];
  const send = (printerId: string, patch: HealthPatch) => {
    sent.push([printerId, patch]);
    return new Promise<void>((accept, refuse) => answers.push({ accept, refuse }));
  };
  const onFailure = vi.fn<(printerId: string, error: unknown) => void>();
  const news = () => sent.splice(0);
  const answered = async (how: (answer: (typeof answers)[number]) => void) => {
    answers.splice(0).forEach(how);
    await new Promise((resolve) => setTimeout(resolve, 0));
    return news();
  };
  return { ...createRtHealthReporter(send, onFailure), news, answered, onFailure };
}

const WELL: HealthPatch = { reachable: true, health: 'ready', paperLow: false };

it('tells the cloud only news, one after the other', async () => {
  const { note, news, answered } = cloud();
  note('rt', WELL);
  expect(news()).toEqual([['rt', WELL]]);
  note('rt', { paperLow: true });
  note('rt', { reachable: false });
  expect(news()).toEqual([]);
  expect(await answered(({ accept }) => accept())).toEqual([['rt', { reachable: false, paperLow: true }]]);
  expect(await answered(({ accept }) => accept())).toEqual([]);
  note('rt', { reachable: false });
  expect(news()).toEqual([]);
});

it('leaves out what an older cloud doesn’t know, for every printer', async () => {
  const { note, news, answered, onFailure } = cloud();
  note('rt', WELL);
  news();
  const message = 'Field "health" is not defined by type "ReportFiscalPrinterHealthInput".';
  const refusal = new GraphqlRequestError(message, { serverAnswered: true });
  const rest = { reachable: true, paperLow: false };
  expect(await answered(({ refuse }) => refuse(refusal))).toEqual([['rt', rest]]);
  expect(onFailure).toHaveBeenCalledOnce();
  note('other', WELL);
  expect(await answered(({ accept }) => accept())).toEqual([['other', rest]]);
});

it('tries again with the next note what didn’t get through', async () => {
  const { note, catalog, answered, news } = cloud();
  note('rt', WELL);
  news();
  expect(await answered(({ refuse }) => refuse(new Error('offline')))).toEqual([]);
  note('rt', { ereceiptRefusal: 'refused' });
  const all = { ...WELL, ereceiptRefusal: 'refused' };
  expect(news()).toEqual([['rt', all]]);
  await answered(({ accept }) => accept());
  // The back office switched it off and on again, and wants to know how that went.
  for (const enabled of [true, false, true]) catalog('rt', enabled);
  note('rt', { ereceiptRefusal: 'refused' });
  expect(news()).toEqual([['rt', { ereceiptRefusal: 'refused' }]]);
});
