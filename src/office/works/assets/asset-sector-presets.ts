import type { ChecklistModel } from '../checklists/checklist-model';
import {
  FIRE_SAFETY_CHECK,
  PLANT_CARE,
  PORTABLE_TOILET_SERVICE,
  TANK_REFILL,
  WASHROOM_REFILL,
  WASTE_CONTAINER_SWAP,
  WATER_COFFEE_REFILL,
} from '../checklists/starter-checklists';
import { GENERIC_FAULT_REASONS, GENERIC_REPORT_REASONS } from '../../../domain/works/assets/problem-reasons';

/** What a business that rents out or services equipment can start from. */
export interface AssetSectorPreset {
  id: string;
  name: string;
  types: readonly AssetTypePreset[];
  /** For the routine service of the assets. */
  starterChecklist: ChecklistModel | null;
  reportReasons: readonly string[];
  faultReasons: readonly string[];
}

export interface AssetTypePreset {
  name: string;
  group?: string;
  /** The prefix of the assets' own codes; null for things that are only counted. */
  code: string | null;
  byQuantity: boolean;
}

const tracked = (name: string, code: string): AssetTypePreset => ({ name, code, byQuantity: false });
const counted = (name: string): AssetTypePreset => ({ name, code: null, byQuantity: true });

const inGroup = (group: string, types: readonly AssetTypePreset[]) => types.map((type) => ({ ...type, group }));

const GENERIC_REASONS = { reportReasons: GENERIC_REPORT_REASONS, faultReasons: GENERIC_FAULT_REASONS };

export const ASSET_SECTOR_PRESETS: readonly AssetSectorPreset[] = [
  {
    id: 'portable_toilets',
    name: 'Bagni chimici e servizi igienici mobili',
    types: [
      ...inGroup('Cabine', [
        tracked('Bagno chimico standard', 'WC'),
        tracked('Bagno con lavabo', 'WCL'),
        tracked('Bagno con scarico', 'WCS'),
        tracked('Bagno per disabili', 'DIS'),
        tracked('Bagno VIP', 'VIP'),
        tracked('Bagno con seduta igienizzante', 'IGN'),
        tracked('Bagno con tanica estraibile', 'TAN'),
        tracked('Bagno per gru', 'GRU'),
        tracked('Bagno allacciato ad acqua e fognatura', 'ALL'),
      ]),
      ...inGroup('Altre unità', [tracked('Orinatoio', 'ORI'), tracked('Lavamani', 'LAV'), tracked('Doccia', 'DOC')]),
      ...inGroup('Strutture', [
        tracked('Container bagni', 'CNT'),
        tracked('Container docce e spogliatoio', 'CDS'),
        tracked('Container bagno per disabili', 'CDI'),
        tracked('Rimorchio bagni', 'RIM'),
        tracked('Rimorchio docce', 'RDO'),
      ]),
    ],
    starterChecklist: PORTABLE_TOILET_SERVICE,
    reportReasons: ['Va pulito', 'È pieno', 'Manca carta o sapone', 'È rotto', 'Altro'],
    faultReasons: [
      'Porta o serratura',
      'Serbatoio o perdita',
      'Scarico o pedale',
      'Lavabo o rubinetto',
      'Ribaltato o danneggiato',
      'Luce',
      'Altro',
    ],
  },
  {
    id: 'fencing',
    name: 'Recinzioni e transenne',
    types: [
      tracked('Pannello di recinzione in rete', 'REC'),
      tracked('Pannello di recinzione cieco', 'RCC'),
      counted('Base in cemento'),
      tracked('Cancello pedonale', 'CAP'),
      tracked('Cancello carrabile', 'CAC'),
      counted('Telo frangivista'),
      tracked('Transenna metallica', 'TRM'),
      tracked('Transenna in plastica', 'TRP'),
      tracked('Transenna antipanico', 'TRA'),
      tracked('New Jersey in cemento', 'NJC'),
      tracked('New Jersey in plastica', 'NJP'),
      tracked('Mini New Jersey', 'NJM'),
    ],
    starterChecklist: null,
    ...GENERIC_REASONS,
  },
  {
    id: 'road_signs',
    name: 'Segnaletica temporanea di cantiere',
    types: [
      tracked('Cartello stradale con cavalletto', 'CAR'),
      tracked('Coppia di semafori mobili', 'SEM'),
      tracked('Carrello con freccia luminosa', 'FRE'),
      tracked('Lampeggiatore', 'LAM'),
      tracked('Barriera stradale modulare', 'BAR'),
      counted('Cono'),
      counted('Delineatore'),
    ],
    starterChecklist: null,
    ...GENERIC_REASONS,
  },
  {
    id: 'waste_containers',
    name: 'Cassoni e contenitori per rifiuti',
    types: [
      tracked('Cassone scarrabile piccolo (fino a 10 m³)', 'SCP'),
      tracked('Cassone scarrabile medio (fino a 20 m³)', 'SCM'),
      tracked('Cassone scarrabile grande (fino a 40 m³)', 'SCG'),
      tracked('Cassone per inerti', 'INE'),
      tracked('Cassone con coperchio', 'CCO'),
      tracked('Cassone a tenuta stagna', 'CTS'),
      tracked('Compattatore scarrabile', 'CMP'),
      tracked('Cisterna scarrabile', 'CIS'),
      tracked('Pianale per fusti', 'PFU'),
      tracked('Cassonetto', 'CSN'),
      tracked('Bidone carrellato', 'BID'),
      tracked('Contenitore per olio esausto', 'OLI'),
      tracked('Contenitore per rifiuti speciali', 'RSP'),
    ],
    starterChecklist: WASTE_CONTAINER_SWAP,
    ...GENERIC_REASONS,
  },
  {
    id: 'modular_units',
    name: 'Moduli e container',
    types: [
      tracked('Box ufficio', 'UFF'),
      tracked('Spogliatoio', 'SPO'),
      tracked('Mensa', 'MEN'),
      tracked('Magazzino', 'MAG'),
      tracked('Dormitorio', 'DOR'),
      tracked('Box guardiania', 'GUA'),
      tracked('Container marittimo', 'CMA'),
      tracked('Container blindato', 'CBL'),
    ],
    starterChecklist: null,
    ...GENERIC_REASONS,
  },
  {
    id: 'tanks',
    name: 'Cisterne e serbatoi',
    types: [
      tracked('Cisterna per acqua potabile', 'APO'),
      tracked('Cisterna per acqua non potabile', 'ANP'),
      tracked('Serbatoio gasolio omologato', 'GAS'),
      tracked('Cisternetta IBC da 1.000 l', 'IBC'),
      tracked('Serbatoio carrellato', 'SCR'),
      tracked('Vasca di contenimento', 'VAS'),
    ],
    starterChecklist: TANK_REFILL,
    ...GENERIC_REASONS,
  },
  {
    id: 'power_climate',
    name: 'Energia, luce e clima',
    types: [
      tracked('Gruppo elettrogeno', 'GEN'),
      tracked('Torre faro', 'TFA'),
      tracked('Quadro elettrico di cantiere', 'QEL'),
      tracked("Generatore d'aria calda", 'GAC'),
      tracked('Riscaldatore da esterno', 'RIS'),
      tracked('Condizionatore portatile', 'CDZ'),
      tracked('Deumidificatore', 'DEU'),
      tracked('Pompa per acqua', 'POM'),
    ],
    starterChecklist: null,
    ...GENERIC_REASONS,
  },
  {
    id: 'events',
    name: 'Eventi',
    types: [
      tracked('Gazebo', 'GAZ'),
      tracked('Tensostruttura', 'TEN'),
      tracked('Palco', 'PAL'),
      tracked('Pedana', 'PED'),
      tracked('Tribuna', 'TRI'),
      counted('Pavimentazione modulare'),
      counted('Tavolo'),
      counted('Sedia'),
    ],
    starterChecklist: null,
    ...GENERIC_REASONS,
  },
  {
    id: 'washroom_hygiene',
    name: 'Igiene degli ambienti',
    types: [
      tracked('Tappeto antisporco', 'TAP'),
      tracked('Contenitore per assorbenti igienici', 'CAS'),
      tracked('Dispenser di sapone', 'DSA'),
      tracked('Dispenser di carta', 'DCA'),
      tracked('Profumatore', 'PRO'),
      tracked("Sanificatore d'aria", 'SAN'),
    ],
    starterChecklist: WASHROOM_REFILL,
    ...GENERIC_REASONS,
  },
  {
    id: 'water_coffee',
    name: 'Acqua e ristoro',
    types: [
      tracked('Erogatore a boccione', 'EBO'),
      tracked('Erogatore allacciato alla rete', 'ERE'),
      tracked("Depuratore d'acqua", 'DEP'),
      tracked('Macchina del caffè in comodato', 'CAF'),
    ],
    starterChecklist: WATER_COFFEE_REFILL,
    ...GENERIC_REASONS,
  },
  {
    id: 'fire_safety',
    name: 'Sicurezza',
    types: [
      tracked('Estintore a polvere', 'EPO'),
      tracked('Estintore a CO2', 'ECO'),
      tracked('Estintore a schiuma', 'ESC'),
      tracked('Defibrillatore DAE con teca', 'DAE'),
    ],
    starterChecklist: FIRE_SAFETY_CHECK,
    ...GENERIC_REASONS,
  },
  {
    id: 'ornamental_plants',
    name: 'Verde ornamentale',
    types: [tracked('Pianta da interno', 'PNT'), tracked('Fioriera', 'FIO'), tracked('Parete verde', 'PAV')],
    starterChecklist: PLANT_CARE,
    ...GENERIC_REASONS,
  },
];
