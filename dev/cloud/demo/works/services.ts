import type { ContractRecord, WorkServiceRecord, WorkTagRecord } from '../../works/records';

type Service = readonly [
  id: string,
  name: string,
  uom: string,
  priceCents: number | null,
  more?: Partial<WorkServiceRecord>,
];

const SERVICES: readonly Service[] = [
  ['manodopera', 'Manodopera', 'h', 4200, { hourly: true }],
  ['uscita', 'Diritto di uscita', 'trip', 3000],
  ['filtro', 'Filtro dell’acqua', 'pz', 1850],
  ['tubo', 'Tubo alimentare', 'm', 320],
  ['sanificazione', 'Sanificazione della spina', 'pz', 3500, { checklistTemplateId: 'sanificazione', perAsset: true }],
  ['consegna', 'Consegna e prova', 'pz', 2500, { checklistTemplateId: 'consegna', perAsset: true }],
  ['montaggio', 'Montaggio', 'pz', 6000, { checklistTemplateId: 'montaggio' }],
  ['trasporto', 'Trasporto', 'trip', 2000],
  ['sopralluogo', 'Sopralluogo', 'pz', null],
];

export const servicesOf = (locationId: string): WorkServiceRecord[] =>
  SERVICES.map(([id, name, uom, unitPriceCents, more]) => ({
    id,
    locationId,
    name,
    uom,
    unitPriceCents,
    vatRate: 22,
    hourly: false,
    checklistTemplateId: null,
    perAsset: false,
    ...more,
  }));

export const contractsOf = (locationId: string): ContractRecord[] => [
  {
    id: 'contratto-circolo',
    locationId,
    number: 'C-12',
    name: 'Assistenza spine',
    customerId: 'circolo-nautico',
    hours: 10,
  },
];

export const tagsOf = (locationId: string): WorkTagRecord[] =>
  [
    ['urgente', 'Urgente', '#D64545'],
    ['garanzia', 'In garanzia', '#3C8DAD'],
  ].map(([id, name, color], order) => ({ id: id!, locationId, name: name!, color: color!, order }));
