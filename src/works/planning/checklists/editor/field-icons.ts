import type { FieldKind } from '../../../../domain/works/checklists/field-kinds';
import type { IconName } from '../../../../ui/kit/text/icon-glyphs';

export const KIND_ICON: Readonly<Record<FieldKind, IconName>> = {
  YES_NO: 'check',
  CHOICE: 'circle-dot',
  MULTI_CHOICE: 'list-checks',
  TEXT: 'align-left',
  NUMBER: 'hash',
  PHOTO: 'camera',
  SIGNATURE: 'pen-line',
};
