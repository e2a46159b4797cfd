import { expect } from 'vitest';
import { kitchenPrinter } from '../evening/tonight';
import { startHandheld, Waiter } from '../evening/waiter';
import { it } from '../till-page';

const PATIENCE = { timeout: 60_000 };

it(
  'tells at every device what went wrong at one: a sheet that doesn’t come out, a card that may have paid',
  { timeout: 300_000 },
  async ({ openTill, world }) => {
    const hall = await openTill();
    const bar = await openTill(1280, 800, 'cassa-2');
    const handheld = await openTill(390, 800, 'palmare');
    const [cashier, barman, waiter] = [new Waiter(hall), new Waiter(bar), new Waiter(handheld)];
    await hall.start();
    await bar.signIn('marta');
    await bar.chooseTill('Cassa bar');
    await startHandheld(handheld);
    await handheld.button(/: Collegato a Cassa sala/).waitFor(PATIENCE);

    kitchenPrinter(world).state.hasPaper = false;
    await cashier.goTo('5');
    await cashier.tap('2', 'Apri il tavolo');
    await cashier.order([{ dish: 'Torta pasqualina', count: 1, choice: null }]);
    await cashier.send();
    for (const till of [bar, handheld])
      await till.button(/^Avvisi: Tavolo 5: piatti forse non in cucina/).waitFor(PATIENCE);

    world.devices.cardTerminals.get('porto-pos')!.next({ ends: 'approved', says: 'cut' });
    await cashier.goTo('4');
    await cashier.tap('2', 'Apri il tavolo', 'Carta');
    await hall.text('Pagamento in sospeso').waitFor(PATIENCE);
    for (const [till, person] of [
      [handheld, waiter],
      [bar, barman],
    ] as const) {
      await person.goTo('4');
      await till.text(/^Tavolo 4: una carta di €5,00 può aver già pagato/).waitFor(PATIENCE);
    }
    await barman.tap('Contanti');
    await bar.text('1. Tipo di documento').waitFor();
    expect(world.cloud.state.payments.size).toBe(0);
  },
);
