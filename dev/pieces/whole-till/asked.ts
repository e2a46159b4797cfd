import type { RouteName } from '../../../src/ui/routes/route-params';
import type { Host } from './page';

/** What the page offers to the functions that run in it. */
declare const host: Host;

/** Somebody is about to answer, and what they are asked about changes under their finger. */
export interface Asked {
  /** The file of the window. */
  window: string;
  /** The table whose order somebody looks at; one in the dining room when nothing is said. */
  table?: string;
  /** Where they have gone since. */
  at?: RouteName;
  /** The taps that lead to the question; "hold" before a name is a long one. */
  open: readonly (string | RegExp)[];
  type?: readonly [field: string, text: string];
  /** Runs in the page: what another device or the office has done. */
  meanwhile: () => void;
  answer: string | RegExp;
  /** What is read then, in place of anything being done. */
  says: string | RegExp;
}

const anotherDish = () => host.addDish('Zuppa di pesce', 2200);

export const ASKED: readonly Asked[] = [
  {
    window: 'src/register/kitchen-send/submit-dialog.tsx',
    open: ['Manda in cucina'],
    meanwhile: anotherDish,
    answer: 'Invia e stampa',
    says: '3 piatti nuovi per la cucina',
  },
  {
    window: 'src/register/actions/clear-order/use-clear-order.tsx',
    open: ['Cestino'],
    meanwhile: anotherDish,
    answer: 'Elimina',
    says: /Tolgo tutte le righe di questo ordine: 4 righe/,
  },
  {
    window: 'src/orders/covers/covers-dialog.tsx',
    open: ['Coperti', '+'],
    meanwhile: () => host.hear(`UPDATE work_order_item SET quantity = 6 WHERE type = 'cover'`),
    answer: 'Salva',
    says: 'Un’altra cassa ha appena cambiato i coperti: guarda quanti sono adesso.',
  },
  {
    window: 'src/register/notes/order-note-dialog.tsx',
    open: ['Nota'],
    type: ['Nota dell’ordine', 'di fretta'],
    meanwhile: () => host.hear(`UPDATE work_order SET note = 'allergia alle noci'`),
    answer: 'Salva',
    says: 'La nota è cambiata da un’altra cassa: questa è quella nuova. Rileggila e salva di nuovo.',
  },
  {
    window: 'src/register/modifiers/modifier-dialog.tsx',
    open: [/^1 ?Polpo e patate/, 'Varianti'],
    meanwhile: () => host.hear(`UPDATE work_order_item SET note = 'senza noci' WHERE name = 'Polpo e patate'`),
    answer: /^Salva/,
    says: /Un’altra cassa ha appena cambiato questo piatto/,
  },
  {
    window: 'src/register/screen/dialogs/register-dialogs.tsx',
    open: ['hold Preconto'],
    meanwhile: anotherDish,
    answer: 'Stampa e scarta',
    says: /Stampo il preconto di €(?!25)/,
  },
  {
    window: 'src/checkout/amount/subtotal-dialog.tsx',
    open: ['Subtotale', '€50'],
    meanwhile: () => host.addDish('Aragosta', 9000),
    answer: 'Incassa',
    says: 'Mancano',
  },
  {
    window: 'src/checkout/dialog/checkout-dialog.tsx',
    open: ['Cassa', 'Avanti'],
    meanwhile: anotherDish,
    answer: /^Totale €/,
    says: /^Totale €(?!2[0-9],)/,
  },
  {
    window: 'src/orders/table-picker-dialog.tsx',
    table: 'porto-tavolo-v1',
    open: ['V1', 'Cambia tavolo'],
    meanwhile: () => host.seat('porto-tavolo-3'),
    answer: '3',
    says: '3 è occupato: scegli un tavolo libero.',
  },
  {
    window: 'src/register/search/search-dialog.tsx',
    open: ['Cerca'],
    meanwhile: () => host.hear(`UPDATE work_order SET status = 'closed'`),
    answer: 'Chiudi',
    says: /^Ordine già chiuso/,
  },
  {
    window: 'src/orders/cancel/cancel-order-prompt.tsx',
    at: 'Floor',
    open: ['hold 1', 'Annulla ordine'],
    meanwhile: anotherDish,
    answer: 'Annulla l’ordine',
    says: 'Il conto è appena cambiato.',
  },
  {
    window: 'src/orders/floor/structure/table-card-dialog.tsx',
    at: 'Floor',
    open: ['hold 5'],
    meanwhile: () => host.seat('porto-tavolo-5'),
    answer: 'Fuori servizio',
    says: /^conto aperto/,
  },
  {
    window: 'src/orders/floor/structure/split-dialog.tsx',
    at: 'Floor',
    open: ['hold 7', 'Dividi'],
    meanwhile: () => host.seat('porto-tavolo-7'),
    answer: 'Dividi in 2',
    says: 'Il conto va prima chiuso.',
  },
  {
    window: 'src/orders/floor/structure/join-dialog.tsx',
    at: 'Floor',
    open: ['hold 7', 'Unisci', '8'],
    meanwhile: () => host.seat('porto-tavolo-8'),
    answer: 'Unisci',
    says: 'Scegli almeno un altro tavolo.',
  },
];
