import type { WorkRecord } from '../../works/records';
import { assetIdOf } from './assets';
import { doorOf } from './customers';

/** Days from today and hours on the clock of the house. */
export type Slot = readonly [day: number, start: string, end?: string];

export interface PlannedWork extends Partial<Omit<WorkRecord, 'assets'>> {
  id: string;
  slot?: Slot;
  /** Whose door; the second where a customer has several. */
  at?: readonly [customerId: string, door?: number];
  staff?: readonly string[];
  assets?: readonly (readonly [code: string, serviceId?: string])[];
  /** Services with their quantity; hours are counted. */
  lines?: readonly (readonly [serviceId: string, quantity?: string])[];
  hours?: readonly (readonly [staffId: string, ...slot: Required<Slot>])[];
}

export const STAFF_ID = { anna: 'dip-anna', bruno: 'dip-bruno', irene: 'dip-irene', piero: 'dip-piero' };
const { anna, bruno, irene, piero } = STAFF_ID;

export const assetOf = ([code, serviceId]: NonNullable<PlannedWork['assets']>[number]) => ({
  assetId: assetIdOf(code),
  serviceId: serviceId ?? null,
  scanned: false,
  destination: null,
});

export const addressOf = ([customerId, door]: NonNullable<PlannedWork['at']>) => doorOf(customerId, door);

const task = { kind: 'TASK' } as const;

/** Something of everything that a week brings. */
export const PLAN: readonly PlannedWork[] = [
  {
    id: 'int-ieri',
    instructions: 'La spina perde pressione.\nChiedere di Gino.',
    slot: [-1, '16:00', '17:30'],
    at: ['bar-sport'],
    staff: [anna],
    assets: [['SPI-001']],
    lines: [['manodopera']],
  },
  {
    id: 'int-scaduto',
    instructions: 'Ritirare il frigo in prova.',
    slot: [-5, '09:00', '10:00'],
    at: ['teresa-costa', 2],
    staff: [irene],
    assets: [['FRI-002']],
  },
  {
    id: 'int-in-due',
    title: 'Cambio del banco',
    instructions: 'Smontare le due spine e montarle sul banco nuovo.',
    slot: [0, '08:00', '11:00'],
    at: ['bar-sport'],
    staff: [anna, bruno],
    tagIds: ['urgente'],
    priority: 'high',
    lines: [['manodopera'], ['tubo', '6']],
    hours: [[anna, 0, '08:00', '10:00']],
  },
  {
    id: 'int-spine',
    title: 'Sanificazione del mese',
    instructions: 'Sanificare le spine del circolo, una per una.',
    slot: [0, '11:30', '13:00'],
    at: ['circolo-nautico'],
    staff: [bruno],
    assets: [
      ['SPI-003', 'sanificazione'],
      ['SPI-004', 'sanificazione'],
      ['FRI-001', 'trasporto'],
    ],
    lines: [
      ['sanificazione', '2'],
      ['trasporto', '1'],
    ],
  },
  {
    id: 'int-montaggio',
    instructions: 'Montare la macchina del caffè e provarla.',
    slot: [0, '15:00', '16:30'],
    at: ['mario'],
    staff: [bruno],
    lines: [
      ['montaggio', '1'],
      ['filtro', '1'],
    ],
  },
  {
    id: 'int-consegna',
    instructions: 'Consegnare il frigo nuovo e far firmare.',
    slot: [1, '10:00', '11:00'],
    at: ['teresa-costa'],
    staff: [bruno],
    assets: [['FRI-003', 'consegna']],
    lines: [['consegna', '1']],
  },
  {
    id: 'int-prossimo',
    instructions: 'Giro dei filtri.',
    slot: [6, '09:00', '12:00'],
    at: ['bar-sport'],
    staff: [anna],
  },
  {
    id: 'int-senza-fine',
    instructions: 'Passare a vedere il banco.',
    slot: [2, '14:00'],
    at: ['mario'],
    staff: [anna],
  },
  { id: 'int-di-nessuno', instructions: 'La macchina del caffè fa rumore.', at: ['mario'] },
  {
    id: 'int-fatturato',
    instructions: 'Cambio dei filtri.',
    performedWork: 'Cambiati i due filtri.',
    slot: [-12, '09:00', '10:00'],
    at: ['bar-sport'],
    staff: [bruno],
    status: 'done',
    lines: [['filtro', '2'], ['manodopera']],
    hours: [[bruno, -12, '09:00', '10:00']],
  },
  {
    id: 'int-oltre-pacchetto',
    instructions: 'Revisione dell’impianto.',
    performedWork: 'Rifatto l’impianto delle spine.',
    slot: [-8, '07:00', '19:00'],
    at: ['circolo-nautico'],
    staff: [bruno],
    contractId: 'contratto-circolo',
    status: 'done',
    lines: [['manodopera']],
    hours: [[bruno, -8, '07:00', '19:00']],
  },
  {
    id: 'int-annullato',
    instructions: 'Prestito di una spina per la festa.',
    slot: [-2, '18:00', '19:00'],
    at: ['circolo-nautico', 2],
    staff: [anna],
    status: 'canceled',
  },
  {
    ...task,
    id: 'man-furgone',
    title: 'Controllo del furgone',
    slot: [0, '07:30', '08:00'],
    staff: [piero],
    checklistTemplateId: 'furgone',
    remindDaysBefore: 1,
  },
  {
    ...task,
    id: 'man-cantina',
    title: 'Chiudere la cantina',
    slot: [0, '18:00', '18:30'],
    staff: [bruno],
    checklistTemplateId: 'cantina',
  },
  { ...task, id: 'man-revisione', title: 'Revisione del furgone', slot: [20, '09:00'] },
];
