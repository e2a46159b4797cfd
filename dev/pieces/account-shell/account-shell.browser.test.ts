/*
 * Tests the accounts within a larger till page, where a waiter needs somebody else's signature for
 * a discount. Each test starts with luca at work and marta linked with a PIN, after she has signed
 * once. From there the tests lock the till, switch, add or remove accounts and check who is active
 * or linked. Visible labels carry the steps; host and pieces.world set up what no button can.
 */
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { DEMO_PASSWORD } from '../../cloud/demo/staff';
import { startPieces } from '../start-pieces';
import type { Host } from './page';

/** What the page offers to the functions that run in it. */
declare const host: Host;

const pieces = startPieces();
let page: Page;

const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true }).last();
const text = (words: string | RegExp) => page.getByText(words).last();
const linked = () => page.evaluate(() => host.accounts.listAccounts().map(({ userId }) => userId));

async function type(pin: string): Promise<void> {
  for (const digit of pin) await button(digit).click();
}

/**
 * The submit button has another label where a PIN has to be chosen after the password, so callers
 * can name it.
 */
async function signIn(name: string, by = 'Accedi'): Promise<void> {
  await page.getByLabel('Email').fill(`${name}@levante.test`);
  await page.getByLabel('Password', { exact: true }).last().fill(DEMO_PASSWORD);
  await button(by).click();
}

/**
 * The pattern fits whoever is active, since the button's label starts the same for each account.
 */
async function choose(item: string): Promise<void> {
  await button(/^Account: /).click();
  await page.getByRole('menuitem', { name: item }).click();
}

/** Luca waits tables; Marta, who manages, has come over to sign a discount, and left her PIN on the till. */
beforeEach(async () => {
  page = await pieces.open('account-shell');
  await signIn('luca');
  await text('Luca Canepa al lavoro').waitFor();
  await button('Modifica ordine').click();
  await button('Sconto').click();
  await button('Aggiungi account').click();
  await signIn('marta', 'Accedi e scegli un PIN');
  // The new PIN is entered twice, once to choose it and once to repeat it, before it is saved.
  for (const next of ['Avanti', 'Salva il PIN']) {
    await type('2580');
    await button(next).click();
  }
  await text('sconto firmato da marta').waitFor();
});
afterEach(() => page.context().close());

it('puts what somebody may not do to whoever may, for this once', async () => {
  await button('Sconto').click();
  // The second click of the pair must neither type a digit nor undo the choice: the four zeros
  // after it still count as one wrong PIN, which leaves 4 of 5.
  await button('Marta Parodi').dblclick();
  await type('0000');
  await text('PIN sbagliato. Ancora 4 tentativi.').waitFor();
  await type('2580');
  await text('sconto firmato da marta').waitFor();
  // Signing is for this once and doesn't switch accounts: luca is still at work.
  await text('Luca Canepa al lavoro').waitFor();

  await button('Sconto').click();
  await button('Marta Parodi').click();
  for (let i = 0; i < 5; i++) await type('0000');
  await text('Troppi PIN sbagliati: ora serve la password.').waitFor();
  // With the PIN used up, choosing the same person again leads to the password instead of the
  // keypad.
  await button('Marta Parodi').click();
  await page.getByLabel('Password', { exact: true }).fill(DEMO_PASSWORD);
  await button('Autorizza').click();
  await text('sconto firmato da marta').waitFor();
});

it('lets nobody work as whoever came over to sign', async () => {
  // Removed and signed in afresh, marta has no PIN this time. Being linked by a signature must not
  // let anybody take up her account, so switching to her asks for the password and luca stays
  // active.
  await page.evaluate(() => host.accounts.removeAccount('marta'));
  await button('Sconto').click();
  await button('Aggiungi account').click();
  await text('protegge il tuo account su questa cassa').waitFor();
  await signIn('marta');
  await text('sconto firmato da marta').waitFor();
  await button('Fatto').click();
  await choose('Cambia account');
  await button(/^Marta Parodi/).click();
  await text('Inserisci la password').waitFor();
  expect(await page.evaluate(() => host.accounts.activeAccount()?.userId)).toBe('luca');
});

it('shows nothing but the way in over a locked till, and forgets what the one before had asked', async () => {
  await button('Sconto').click();
  await text('Permessi insufficienti').waitFor();
  // The lock falls while the permission question is open. Its absence is checked only after the
  // lock screen has appeared, because count() doesn't wait.
  await page.evaluate(() => host.accounts.lockTill());
  await text('Cassa bloccata').waitFor();
  expect(await text('Permessi insufficienti').count()).toBe(0);
  await button(/^Marta Parodi/).click();
  await type('2580');
  await text('Marta Parodi al lavoro').waitFor();
  // Neither the open question nor the earlier signature passes to the next person: marta starts
  // without a discount, under her own permissions.
  await text('niente sconto').waitFor();
  await text(/^può fare sconti/).waitFor();
  expect(await text('Permessi insufficienti').count()).toBe(0);
});

it('gives whoever forgot their PIN a new one before the till opens', async () => {
  await page.evaluate(() => host.accounts.lockTill());
  await button(/^Marta Parodi/).click();
  await button('PIN dimenticato?').click();
  await signIn('marta');
  // 1111 and 1112 don't match, so nothing is saved and the choice starts over. The second round
  // takes five digits, entered alike both times.
  for (const [pin, next] of [
    ['1111', 'Avanti'],
    ['1112', 'Salva il PIN'],
    ['13579', 'Avanti'],
    ['13579', 'Salva il PIN'],
  ] as const) {
    await type(pin);
    await button(next).click();
  }
  await text('Marta Parodi al lavoro').waitFor();
  // Asking the store directly shows that the PIN of the second round is the one that was kept.
  expect(await page.evaluate(() => host.accounts.verifyPin('marta', '13579'))).toBe('ok');
});

it('locks up for whoever walks away from choosing a new PIN', async () => {
  // The fake clock has to be in place before the auto-lock is set, so that its timing runs on it.
  // With a limit of 5 minutes, the jump of 6 passes it.
  await page.clock.install();
  await page.evaluate(() => host.accounts.setAutoLockMinutes(5));
  await page.evaluate(() => host.accounts.lockTill());
  await button(/^Marta Parodi/).click();
  await button('PIN dimenticato?').click();
  await signIn('marta');
  await text('Nuovo PIN').waitFor();
  await page.clock.fastForward('06:00');
  await text('Nuovo PIN').waitFor({ state: 'detached' });
  await text('Cassa bloccata').waitFor();
});

it('lets nobody stay who goes back before they were admitted', async () => {
  await button('Fatto').click();
  await choose('Aggiungi account');
  // The next answer to this operation comes 500 ms late, which leaves time to press Escape before
  // it arrives.
  pieces.world.faults.next({ kind: 'late', ms: 500 }, 'PosTillAccount');
  // Listening starts before the sign-in so that the request can't slip by. Once it is out, Escape
  // falls between question and answer, and sara must not end up linked. A request without a body
  // counts as no match.
  const asked = page.waitForRequest((request) => request.postData()?.includes('PosTillAccount') ?? false);
  await signIn('sara');
  await asked;
  await page.keyboard.press('Escape');
  await text('Il tuo ruolo non può aggiungere il tuo account a questa cassa').waitFor();
  expect(await linked()).toEqual(['luca', 'marta']);
});

it('asks who is there before anybody’s protection is changed, and wipes the device only for the last one', async () => {
  await button('Fatto').click();
  await choose('Cambia account');
  await button(/^Marta Parodi/).click();
  await type('2580');
  // Marta has left the till open.
  await page.evaluate(() => {
    // performance.now fails when called without its object, hence the bind. From here each reading
    // is 180,000 ms, or three minutes, ahead, long enough for the till to ask for the PIN again.
    const now = performance.now.bind(performance);
    performance.now = () => now() + 180_000;
  });
  await choose('Gestisci account');
  await button('Luca Canepa').click();
  await page.getByRole('tab', { name: 'PIN' }).click();
  await text('Inserisci il PIN di Marta Parodi').waitFor();
  // This is the PIN of marta, who is at work, although it is luca's protection that is about to
  // change.
  await type('2580');
  await text('Scegli un PIN di 4-6 cifre per Luca Canepa.').waitFor();
  await button('Annulla').click();
  await button('Marta Parodi').click();
  await page.getByRole('tab', { name: 'Nessuna' }).click();
  await type('2580');
  await text(/^Senza protezione chiunque/).waitFor();
  // There is nothing of hers to change any more.
  await page.getByRole('tab', { name: 'PIN' }).click();
  await text('Scegli un PIN di 4-6 cifre per Marta Parodi.').waitFor();
  await button('Annulla').click();

  await button('Luca Canepa').click();
  // Removal takes two clicks, the second to confirm. For luca that is enough; for the last account
  // the same two clicks only lead to the question about wiping, and marta stays linked until it is
  // answered.
  for (const confirm of ['Rimuovi da questa cassa', 'Rimuovi']) await button(confirm).click();
  await expect.poll(linked).toEqual(['marta']);
  for (const confirm of ['Rimuovi da questa cassa', 'Rimuovi']) await button(confirm).click();
  await text('Esci e cancella i dati?').waitFor();
  expect(await linked()).toEqual(['marta']);
});
