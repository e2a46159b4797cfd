import { expect, it } from 'vitest';
import { MenuEditSession } from './menu-edit-session';

/** Downloads that end when the test says so. */
function openSession() {
  const asked: string[] = [];
  const answers: ((isApplied: boolean) => void)[] = [];
  const session = new MenuEditSession((locationId) => {
    asked.push(locationId);
    return new Promise((done) => answers.push(done));
  });
  const answer = async (isApplied: boolean) => {
    answers.shift()!(isApplied);
    await Promise.resolve();
    await Promise.resolve();
  };
  return { session, asked, answer };
}

it('downloads the menu once more for all that was changed meanwhile', async () => {
  const { session, asked, answer } = openSession();
  for (const locationId of ['a', 'b', 'c', 'd']) session.resync(locationId);
  expect(asked).toEqual(['a']);
  await answer(false);
  expect(asked).toEqual(['a', 'd']);
  expect(session.state.get().resyncing).toBe(true);
  await answer(true);
  expect(session.state.get()).toMatchObject({ resyncing: false, resyncFailed: false });
});

it('says that the menu is out of date until somebody has read it', async () => {
  const { session, answer } = openSession();
  session.resync('a');
  await answer(false);
  session.tell({ title: 'Ordine non salvato', message: '' });
  session.resync('a');
  await answer(true);
  session.dismissNotice();
  expect(session.noticeInFront()?.title).toBe('Modifica salvata');
  session.dismissNotice();
  expect(session.noticeInFront()).toBeNull();
});
