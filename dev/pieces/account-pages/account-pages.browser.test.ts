/*
 * Drives the account pages in a real browser: sign-in, lock screen, switching, expired sessions
 * and leaving. Before each test the page is opened with two linked accounts and marta at work;
 * afterwards its context is closed. Steps go through the Italian labels on screen, while
 * page.evaluate reaches the page's global host to set up or read what the screen doesn't show.
 * Cloud trouble is staged by holding or aborting the sign-in request, or by ending a session in
 * pieces.world.
 */
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { CLOUD_PATHS } from '../../cloud/addresses';
import { DEMO_PASSWORD } from '../../cloud/demo/staff';
import { startPieces } from '../start-pieces';
import type { Host } from './page';

/** What the page offers to the functions that run in it. */
declare const host: Host;

const SIGN_IN = `**${CLOUD_PATHS.signIn}`;
const pieces = startPieces();
let page: Page;

/**
 * Where a dialog repeats a label of the page under it, last() takes the match that comes later in
 * the document. The exact flag counts only for strings; a regular expression matches as written.
 */
const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true }).last();
const text = (words: string | RegExp) => page.getByText(words).last();
const atWork = () => page.evaluate(() => host.accounts.activeAccount()?.userId);
const lock = () => page.evaluate(() => host.accounts.lockTill());

/**
 * Nothing confirms the entry: on the lock screen the fourth digit of a four-digit PIN already sets
 * off the check.
 */
async function type(pin: string): Promise<void> {
  for (const digit of pin) await button(digit).click();
}

async function signIn(password: string): Promise<void> {
  await page.getByLabel('Password', { exact: true }).last().fill(password);
  await button('Accedi').click();
}

/** Marta at work with a PIN, Luca with his password. */
beforeEach(async () => {
  // The email carries spaces on both sides and the first password is wrong, so the setup also
  // proves that neither stops a later sign-in. The email stays in its field for the second try,
  // which is why signIn fills in only the password.
  page = await pieces.open('account-pages');
  await page.getByLabel('Email').fill(' marta@levante.test ');
  await signIn('fugassa');
  await text('Email o password non corrette.').waitFor();
  await signIn(DEMO_PASSWORD);
  await text('Marta Parodi al lavoro').waitFor();
  // Signing in through host links luca without putting him to work, so marta stays active. The
  // password travels as an argument because a function run in the page can't see the variables of
  // this test.
  await page.evaluate(async (password) => {
    const luca = await host.accounts.signInAccount('luca@levante.test', password);
    host.accounts.setProtection(luca.userId, 'password');
    host.accounts.setProtection('marta', 'pin', '2580');
  }, DEMO_PASSWORD);
});
afterEach(() => page.context().close());

it('loses no digit of a PIN that is typed before the page is drawn again', async () => {
  await lock();
  // The script below doesn't wait for anything, and a key that isn't drawn yet would make it
  // throw.
  await button('0').waitFor();
  // All four clicks happen in one synchronous loop. A keypad that built the PIN from what was last
  // drawn could overwrite earlier digits and keep fewer than four.
  await page.evaluate(() => {
    for (const digit of '2580') document.querySelector<HTMLElement>(`[aria-label="${digit}"]`)!.click();
  });
  await text('Cassa bloccata').waitFor({ state: 'detached' });
});

it('asks for the password after five wrong PINs, and says so when nobody can check it', async () => {
  await lock();
  // The count falls from 4 to 1, the last one worded in the singular. Waiting for each message
  // keeps the digits of the next attempt out of the one before; the fifth wrong PIN then turns to
  // the password.
  for (const left of ['4 tentativi', '3 tentativi', '2 tentativi', 'un tentativo']) {
    await type('0000');
    await text(`PIN sbagliato. Ancora ${left}.`).waitFor();
  }
  await type('0000');
  await text('Password obbligatoria: troppi PIN sbagliati').waitFor();

  const password = page.getByLabel('Password', { exact: true });
  // An aborted request stands for a lost network: the password is right, but it can be neither
  // accepted nor refused.
  await page.route(SIGN_IN, (route) => route.abort());
  await password.fill(DEMO_PASSWORD);
  await password.press('Enter');
  await text('Serve la rete per controllare la password.').waitFor();
  // Going back to the PIN gives no fresh attempts while the password can't be checked, only a wait
  // of a minute.
  await button('Riprova con il PIN').click();
  await text('Riprova il PIN fra un minuto.').waitFor();
  await page.keyboard.press('Escape');

  await page.unroute(SIGN_IN);
  await password.fill(DEMO_PASSWORD);
  await button('Sblocca').click();
  await text('Cassa bloccata').waitFor({ state: 'detached' });
});

it('shows every key of the PIN on a phone on its side', async () => {
  await page.setViewportSize({ width: 800, height: 390 });
  await lock();
  for (const key of ['1', '0', 'Cancella']) {
    const { y, height } = (await button(key).boundingBox())!;
    // The sum is the lower edge of the key. A key at y 340 that is 49 high ends at 389 and passes;
    // one pixel more makes 390 and fails.
    expect(y + height).toBeLessThan(390);
  }
});

it('keeps the keyboard in the question whether to leave a locked till', async () => {
  await page.evaluate(() => {
    host.accounts.removeAccount('luca');
    host.accounts.lockTill();
  });
  for (let wrong = 0; wrong < 5; wrong++) await type('0000');
  await button('Esci da tutti').click();
  // Gives the label of the dialog that holds the focus, or undefined as soon as the focus leaves
  // every dialog.
  const inFront = () =>
    page.evaluate(() => document.activeElement?.closest('[role=dialog]')?.getAttribute('aria-label'));
  // Polling allows for the focus moving a moment after the dialog appears or Tab is pressed. Five
  // steps are meant to carry it past the last control and round again.
  for (let step = 0; step < 5; step++) {
    await expect.poll(inFront).toBe('Esci e cancella i dati?');
    await page.keyboard.press('Tab');
  }
  await button('Annulla').click();
  await button('Esci da tutti').click();
});

it('lets nobody who can only mistype PINs forget what the cloud hasn’t heard of', async () => {
  await page.evaluate(() => {
    host.accounts.removeAccount('luca');
    host.accounts.lockTill();
    // A pending row written straight into the outbox counts as one unsent operation, which is what
    // the exit warning has to report.
    host.db!.run(
      `INSERT INTO outbox_command (id, kind, variables, occurred_at, state, updated_at)
        VALUES ('money', 'recordPayment', '{}', '', 'pending', '')`,
    );
  });
  const unsent = () => page.evaluate(() => host.db!.all('SELECT id FROM outbox_command').length);
  // Five misses use up the PIN, so only the password can confirm the loss. The wrong one must
  // leave the row in place, the right one must remove it.
  for (let wrong = 0; wrong < 5; wrong++) await type('0000');
  await button('Esci da tutti').click();
  await text('C’è 1 operazione non inviata: andrà persa.').waitFor();
  await button('Esci e cancella').click();
  const password = page.getByLabel('Password', { exact: true }).last();
  await password.fill('fugassa');
  await button('Conferma e cancella').click();
  await text('Password sbagliata.').waitFor();
  expect(await unsent()).toBe(1);
  await password.fill(DEMO_PASSWORD);
  await button('Conferma e cancella').click();
  await text('Usa le credenziali del pannello Brimel.').waitFor();
  expect(await unsent()).toBe(0);
});

it('lets somebody come in who may give up a till whose people can’t', async () => {
  await page.evaluate(() => {
    // One unrecorded charge means that leaving loses something, so somebody has to confirm it.
    // With both PINs used up below, nobody linked here can.
    host.unrecordedCharges = 1;
    host.accounts.setProtection('luca', 'pin', '1111');
    for (const who of ['luca', 'marta']) for (let wrong = 0; wrong < 5; wrong++) host.accounts.verifyPin(who, '0000');
  });
  await button('Esci da tutti').click();
  await button('Esci e cancella').click();
  await text(/^Può confermare solo/).waitFor();
  await button('Aggiungi account').click();
  await page.getByLabel('Email').fill('marta@levante.test');
  await signIn(DEMO_PASSWORD);
  await text('Cassa bloccata').waitFor({ state: 'detached' });
  expect(await atWork()).toBe('marta');
});

it.each([
  ['somebody else is asked', () => button(/^Marta Parodi/).click()],
  ['the page is closed', () => page.keyboard.press('Escape')],
])('hands the till to nobody when a password check answers after %s', async (_, meanwhile) => {
  await button('Account: Marta Parodi').click();
  await page.getByRole('menuitem', { name: 'Cambia account' }).click();
  await button(/^Luca Canepa/).click();
  // The sign-in request hangs on this promise until answer() is called, so that the step under
  // test falls while the password is still being checked.
  let answer = () => {};
  const held = new Promise<void>((resolve) => (answer = resolve));
  await page.route(SIGN_IN, (route) => held.then(() => route.continue()));
  await page.getByLabel('Password', { exact: true }).fill(DEMO_PASSWORD);
  await button('Sblocca').click();
  await page.getByLabel('Controllo in corso').waitFor();

  await meanwhile();
  // The wait has to begin before the request is let go, or the response could pass unnoticed.
  const answered = page.waitForResponse(SIGN_IN);
  answer();
  await answered;
  // Marta was active all along, so a check made at once would prove nothing. The pause gives a
  // late answer time to do its harm.
  await page.waitForTimeout(100);
  expect(await atWork()).toBe('marta');
});

it('signs in again whoever lost their session, and keeps their PIN', async () => {
  pieces.world.userPool.endSessions('marta');
  // An hour ahead, the stored token no longer serves and getIdToken has to turn to the ended
  // session. The clock then goes back, so that the new sign-in happens at the real time.
  await page.clock.setSystemTime(Date.now() + 3_600_000);
  await page.evaluate(() => host.accounts.sessionFor('marta')!.getIdToken());
  await page.clock.setSystemTime(Date.now());
  await text('Sessione scaduta').waitFor();
  await page.keyboard.press('Escape');
  await button('Effettua login').click();
  await text('La sessione è scaduta: accedi di nuovo').waitFor();
  await button('Accedi').click();
  expect(await page.getByLabel('Email').inputValue()).toBe('marta@levante.test');
  await signIn(DEMO_PASSWORD);
  await page.getByLabel('Email').waitFor({ state: 'detached' });

  await lock();
  await type('2580');
  await text('Cassa bloccata').waitFor({ state: 'detached' });
});

it('lets the last account leave only without a card payment under way, and keeps nothing', async () => {
  // Reports whether the photo folder exists, how many settings are stored and how many
  // notifications are scheduled. Asking for a folder without create rejects when it is absent,
  // which becomes false here.
  const left = () =>
    page.evaluate(async () => {
      const files = await navigator.storage.getDirectory();
      const hasPhotos = await files.getDirectoryHandle('field-media').then(
        () => true,
        () => false,
      );
      const settings = host.db!.all('SELECT * FROM local_setting').length;
      return [hasPhotos, settings, (await host.notifications.listScheduled()).length];
    });
  await page.evaluate(async () => {
    const files = await navigator.storage.getDirectory();
    await files.getDirectoryHandle('field-media', { create: true });
    await host.notifications.scheduleLocal({ title: '', body: '', at: new Date(Date.now() + 3_600_000) });
    host.cardInFlight = true;
  });
  expect(await left()).toEqual([true, 1, 1]);

  const askToLeave = async () => {
    await button('Account: Marta Parodi').click();
    await page.getByRole('menuitem', { name: 'Esci da tutti gli account' }).click();
  };
  await askToLeave();
  await text('C’è un pagamento con carta in corso').waitFor();
  // With a card payment under way the dialog offers no way to confirm at all.
  expect(await button('Esci e cancella').count()).toBe(0);
  await button('Annulla').click();

  await page.evaluate(() => void (host.cardInFlight = false));
  await askToLeave();
  // Another card is charged while somebody reads that nothing gets lost.
  await page.evaluate(() => void (host.unrecordedCharges = 1));
  // The charge came after the dialog was opened, so this click must count again and warn instead
  // of wiping. The unchanged [true, 1, 1] below shows that nothing was deleted.
  await button('Esci e cancella').click();
  await text('C’è 1 operazione non inviata: andrà persa.').waitFor();
  expect(await left()).toEqual([true, 1, 1]);
  await button('Annulla').click();

  await page.evaluate(() => void (host.unrecordedCharges = 0));
  await askToLeave();
  await button('Esci e cancella').click();
  await text('Usa le credenziali del pannello Brimel.').waitFor();
  expect(await left()).toEqual([false, 0, 0]);
});
