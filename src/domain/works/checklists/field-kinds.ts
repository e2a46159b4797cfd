import { counted } from '../../counted';
import type { FieldChecklistField } from '../field-work';

export type FieldKind = FieldChecklistField['kind'];

/** In the order in which they are offered. */
export const EDITABLE_KINDS = [
  'YES_NO',
  'CHOICE',
  'MULTI_CHOICE',
  'TEXT',
  'NUMBER',
] as const satisfies readonly FieldKind[];

export const KIND_LABEL: Readonly<Record<FieldKind, string>> = {
  YES_NO: 'Sì / No / N.A.',
  CHOICE: 'Scelta',
  MULTI_CHOICE: 'Scelta multipla',
  TEXT: 'Testo',
  NUMBER: 'Numero',
  PHOTO: 'Foto',
  SIGNATURE: 'Firma',
};

/** Photos and signatures are asked for, and given to the office, on the web. */
export const fillableHere = (kind: FieldKind): boolean => kind !== 'PHOTO' && kind !== 'SIGNATURE';

export const lockedHere = (kind: FieldKind): boolean => !fillableHere(kind);

export const isChoiceKind = (kind: FieldKind): boolean => kind === 'CHOICE' || kind === 'MULTI_CHOICE';

/** Answered with several texts. */
export const isManyKind = (kind: FieldKind): boolean => kind === 'MULTI_CHOICE' || kind === 'PHOTO';

export const fieldCountText = (count: number): string => counted(count, 'campo', 'campi');
