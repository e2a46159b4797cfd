import type { ChecklistFieldKind } from '../../../../src/api/schema-enums';
import type { ChecklistFieldRecord, ChecklistTemplateRecord } from '../../works/records';

type Question = readonly [kind: ChecklistFieldKind, label: string, more?: Partial<ChecklistFieldRecord>];

const required = { required: true };

interface Template {
  name: string;
  archived?: boolean;
  questions: readonly Question[];
}

const TEMPLATES: Readonly<Record<string, Template>> = {
  sanificazione: {
    name: 'Sanificazione',
    questions: [
      ['YES_NO', 'Linea sanificata?', { ...required, reportPhrases: { yes: 'Linea sanificata.' } }],
      [
        'NUMBER',
        'Pressione',
        { min: '1', max: '3.5', unit: 'bar', reportPhrases: { number: 'Pressione: {numero} bar.' } },
      ],
      ['PHOTO', 'Foto della spina'],
    ],
  },
  consegna: {
    name: 'Consegna al cliente',
    questions: [
      ['YES_NO', 'Funziona?', required],
      ['SIGNATURE', 'Firma di chi riceve', required],
    ],
  },
  montaggio: {
    name: 'Montaggio',
    questions: [
      ['CHOICE', 'Attacco dell’acqua', { ...required, options: ['Rubinetto', 'Sottolavello', 'Da rifare'] }],
      ['PHOTO', 'Foto del lavoro finito', required],
    ],
  },
  furgone: {
    name: 'Controllo del furgone',
    questions: [
      ['YES_NO', 'Luci in ordine?', required],
      ['CHOICE', 'Livello dell’olio', { ...required, options: ['Giusto', 'Basso'] }],
      ['MULTI_CHOICE', 'Che cosa manca a bordo?', { options: ['Guanti', 'Filtri', 'Chiavi', 'Niente'] }],
      ['NUMBER', 'Chilometri', { ...required, min: '0', max: '300000', unit: 'km' }],
      ['TEXT', 'Altro da dire'],
      ['PHOTO', 'Foto dei danni'],
      ['SIGNATURE', 'Firma'],
    ],
  },
  cantina: {
    name: 'Chiusura della cantina',
    questions: [
      ['PHOTO', 'Foto del termometro', required],
      ['SIGNATURE', 'Firma di chi chiude', required],
    ],
  },
  'vecchio-inventario': {
    name: 'Inventario di fine anno',
    archived: true,
    questions: [['NUMBER', 'Bottiglie contate', required]],
  },
};

const NOTHING = { required: false, options: [], min: null, max: null, unit: null, reportPhrases: null };

export const checklistsOf = (locationId: string, updatedAt: string): ChecklistTemplateRecord[] =>
  Object.entries(TEMPLATES).map(([id, { name, archived, questions }]) => ({
    id,
    locationId,
    name,
    updatedAt,
    archivedAt: archived ? updatedAt : null,
    fields: questions.map(([kind, label, more], index) => ({
      ...NOTHING,
      ...more,
      id: `${id}-${index + 1}`,
      kind,
      label,
    })),
  }));
