import { expect } from 'vitest';
import { CLOUD_PATHS } from '../../dev/cloud/addresses';
import { DEMO_PASSWORD } from '../../dev/cloud/demo/staff';
import type { World } from '../../dev/world';
import { readTillFiles } from '../till-files';
import { it, type TillPage } from '../till-page';

const HOUR_MS = 3_600_000;
const PINS = { Marta: '258036', Luca: '1470' };
const WRONG_PIN = '905173';

type Name = keyof typeof PINS | 'Sara';

const atWork = (till: TillPage, name: Name) => till.button(new RegExp(`^Account: ${name}`)).waitFor();
const person = (till: TillPage, name: Name) => till.button(new RegExp(`^${name} `));

async function choose(till: TillPage, item: string): Promise<void> {
  await till.button(/^Account: /).click();
  await till.page.getByRole('menuitem', { name: item }).click();
}

async function type(till: TillPage, pin: string): Promise<void> {
  for (const digit of pin) await till.button(digit).click();
}

async function givePassword(till: TillPage, button: 'Sblocca' | 'Accedi'): Promise<void> {
  await till.page.getByLabel('Password', { exact: true }).last().fill(DEMO_PASSWORD);
  await till.button(button).click();
}

/** The till dies, though not before its key store has written: no finger is that fast. */
async function die(till: TillPage): Promise<void> {
  await till.page.waitForTimeout(500);
  await till.restart();
}

/** Marta manages, Luca waits tables, and Sara, who keeps the books, would rather type her password. */
async function staff(till: TillPage, { cloud: { state } }: World): Promise<void> {
  for (const grant of state.grants.where('userId', 'sara')) {
    state.grants.put({ ...grant, permissions: [...grant.permissions, 'tillAccount.add'] });
  }
  await till.start('marta');
  for (const name of ['Luca', 'Sara'] as const) {
    await choose(till, 'Aggiungi account');
    await till.signIn(name.toLowerCase());
    await atWork(till, name);
  }
  await choose(till, 'Cambia account');
  await person(till, 'Marta').click();
  await atWork(till, 'Marta');

  await choose(till, 'Gestisci account');
  await person(till, 'Sara').click();
  await till.page.getByRole('tab', { name: 'Password' }).click();
  for (const name of ['Luca', 'Marta'] as const) {
    await person(till, name).click();
    await till.page.getByRole('tab', { name: 'PIN' }).click();
    await type(till, PINS[name]);
    await till.button('Avanti').click();
    // A till on a desk has a keyboard.
    await till.page.keyboard.type(PINS[name]);
    await till.button('Salva il PIN').click();
  }
  await till.button('Chiudi').click();
}

interface Mishap {
  /** Whom it keeps from their work. */
  hits: Name;
  begins: (till: TillPage, world: World) => Promise<void>;
  /** After the till has died in the middle of it. */
  goesOn?: (till: TillPage) => Promise<void>;
  /** What they read at the lock page. */
  tells: string;
  ends: (till: TillPage) => Promise<void>;
}

const MISHAPS: Mishap[] = [
  {
    hits: 'Sara',
    async begins(till) {
      await choose(till, 'Blocca cassa');
      till.network = 'off';
    },
    goesOn: (till) => givePassword(till, 'Sblocca'),
    tells: 'Serve la rete per controllare la password.',
    async ends(till) {
      till.network = 'on';
      await givePassword(till, 'Sblocca');
    },
  },
  {
    hits: 'Marta',
    async begins(till, { userPool, faults }) {
      // Without it the till would ask the cloud by itself, and find out in the middle of a tap.
      till.network = 'off';
      userPool.endSessions('marta');
      faults.clockOffMs = HOUR_MS;
      await till.device.clock.setSystemTime(Date.now() + HOUR_MS);
      await till.button('Vai al banco').click();
      await till.button(/^Polpo e patate/).click();
      till.network = 'on';
      await till.comeBack();
      await till.text('Sessione scaduta').waitFor();
    },
    tells: 'La sessione è scaduta: accedi di nuovo',
    async ends(till) {
      await till.button('Accedi').click();
      await givePassword(till, 'Accedi');
    },
  },
  {
    hits: 'Marta',
    async begins(till) {
      await choose(till, 'Blocca cassa');
      for (const left of [4, 3, 2]) {
        await type(till, WRONG_PIN);
        await till.text(`Ancora ${left} tentativi`).waitFor();
      }
    },
    async goesOn(till) {
      await type(till, WRONG_PIN);
      await till.text('Ancora un tentativo').waitFor();
      await type(till, WRONG_PIN);
    },
    tells: 'Password obbligatoria: troppi PIN sbagliati',
    ends: (till) => givePassword(till, 'Sblocca'),
  },
];

/** Notes whatever the till says and asks for; answers which secrets are in that, or in a file that it keeps. */
function listen({ device }: TillPage) {
  const secrets = [DEMO_PASSWORD, WRONG_PIN, PINS.Marta];
  const heard: string[] = [];
  device.on('console', (message) => heard.push(message.text()));
  device.on('request', (request) => heard.push(request.url()));
  device.on('response', async (response) => {
    if (!response.url().endsWith(CLOUD_PATHS.signIn) || !response.ok()) return;
    const { AccessToken, IdToken, RefreshToken } = (await response.json()).AuthenticationResult;
    secrets.push(AccessToken, IdToken, RefreshToken);
  });

  return async (till: TillPage) => {
    const files = (await readTillFiles(till)).map((file) => Buffer.from(file).toString());
    expect(files.join()).toContain('Polpo e patate');
    return secrets.filter((secret) => [...heard, ...files].some((text) => text.includes(secret)));
  };
}

it(
  'lets its people in and nobody else, whatever happens to them, and keeps their secrets',
  { timeout: 240_000 },
  async ({ openTill, world }) => {
    const till = await openTill();
    const secretsTold = listen(till);
    await staff(till, world);

    for (const { hits, begins, goesOn, tells, ends } of MISHAPS) {
      await choose(till, 'Cambia account');
      await person(till, hits).click();
      if (hits === 'Sara') await givePassword(till, 'Sblocca');
      else await type(till, PINS[hits]);
      await atWork(till, hits);

      await begins(till, world);
      await die(till);
      await till.text(/^(Cassa bloccata|Bloccato)$/).waitFor();
      await goesOn?.(till);
      await till.text(tells).waitFor();

      await person(till, 'Luca').click();
      await type(till, PINS.Luca);
      await atWork(till, 'Luca');
      await till.button('Vai al banco').waitFor();

      await choose(till, 'Cambia account');
      await person(till, hits).click();
      await ends(till);
      await atWork(till, hits);
    }
    // What Marta took while nobody believed her has arrived in other hands.
    expect([...world.cloud.state.orderLines].map(({ name }) => name)).toEqual(['Polpo e patate']);
    expect(await secretsTold(till)).toEqual([]);
  },
);

it('asks nothing over a locked till, where anybody could answer', async ({ openTill, world }) => {
  const { terminals } = world.cloud.state;
  const till = await openTill();
  await till.start();
  await choose(till, 'Gestisci account');
  await till.button(/^Blocco automatico/).click();
  await till.button('Dopo 5 minuti').click();
  await till.button('Chiudi').click();
  let away = 0;
  const isLeftAlone = async () => {
    away += HOUR_MS / 10;
    await till.device.clock.setSystemTime(Date.now() + away);
    await till.comeBack();
    await till.text('Cassa bloccata').waitFor();
  };

  await choose(till, 'Aggiungi account');
  const password = till.page.getByLabel('Password', { exact: true }).last();
  await password.fill('half typed');
  // Nor may a till that is everybody's offer to keep it.
  expect(await password.getAttribute('autocomplete')).toBe('off');
  await isLeftAlone();
  await person(till, 'Marta').click();
  await choose(till, 'Esci da tutti gli account');
  await till.text('Esci e cancella i dati?').waitFor();
  await isLeftAlone();
  await till.text('Esci e cancella i dati?').waitFor({ state: 'detached' });

  const hub = terminals.get('porto-cassa-1')!;
  terminals.put({ ...hub, claim: { ...hub.claim!, deviceId: 'office', deviceLabel: 'Ufficio' } });
  const refused = till.device.waitForEvent('response', (response) =>
    Boolean(response.request().postData()?.includes('PosClaimTerminal')),
  );
  await die(till);
  await refused;
  // Long enough for the question to come up.
  await till.page.waitForTimeout(500);
  await person(till, 'Marta').click();
  await till.text('Cassa presa da un altro dispositivo').waitFor();
});

it('leaves people where they work when their rights are read again, and says why a page goes', async ({
  openTill,
  world,
}) => {
  const { grants } = world.cloud.state;
  const till = await openTill();
  await till.start();
  await till.button('Apri il menu').click();
  await till.button('Clienti').click();
  const search = till.page.getByPlaceholder('Cerca nome, P. IVA o telefono');
  await search.fill('Ros');

  till.network = 'off';
  const marta = grants.get('marta-porto')!;
  grants.put({ ...marta, permissions: marta.permissions.filter((key) => key !== 'till.customers') });
  till.network = 'on';
  await till.text('«Clienti» non è più disponibile').waitFor();
  expect(await search.inputValue()).toBe('Ros');
  await till.button('Ho capito').click();
  await search.waitFor({ state: 'detached' });
});
