import { expect, it, onTestFinished, vi } from 'vitest';
import { DEMO_PASSWORD } from '../../../dev/cloud/demo/staff';
import { startStaffedTill } from '../../accounts/access/linked-staff-fixture';
import { sessionFor, setActiveAccount } from '../../accounts/session/linked-accounts/till-accounts';
import { graphqlExecutor } from '../../api/execute-graphql';
import { log } from '../../platform/log';
import { DiscardedQuestion } from './discarded-question';

/** Marta may see the discarded orders; Luca, who is at work, may not. */
async function openQuestion(): Promise<DiscardedQuestion> {
  vi.spyOn(log, 'warn').mockReturnValue();
  const { world, accounts, link } = await startStaffedTill();
  onTestFinished(world.stop);
  await link('marta');
  setActiveAccount((await link('luca')).userId);
  const verifyPassword = (userId: string, password: string) => accounts.verifyPassword(userId, password);
  return new DiscardedQuestion({ verifyPassword, sessionFor }, graphqlExecutor, 'porto');
}

it('shows the discarded orders to who gives their password, whoever is at work', async () => {
  const question = await openQuestion();
  question.ask('marta');
  await question.submit('sbagliata');
  expect(question.stage.get().asked).toMatchObject({ refusal: 'Password sbagliata.' });
  await question.submit(DEMO_PASSWORD);
  expect(question.stage.get()).toMatchObject({ asked: null, found: { orders: [], hasMore: false } });

  question.ask('luca');
  await question.submit(DEMO_PASSWORD);
  const refusal = 'Questo account non ha il permesso «Vedi ordini scartati».';
  expect(question.stage.get()).toMatchObject({ asked: { refusal }, found: null });
});

it.each<[string, (question: DiscardedQuestion) => void]>([
  ['taken back', (question) => question.close()],
  ['taken back and asked again', (question) => question.ask('marta')],
  ['put to somebody else', (question) => question.ask('luca')],
])('opens nothing when the question was %s before the answer came', async (_what, change) => {
  const question = await openQuestion();
  question.ask('marta');
  const answered = question.submit(DEMO_PASSWORD);
  change(question);
  const { asked } = question.stage.get();
  await answered;
  expect(question.stage.get()).toEqual({ asked, found: null });
});
