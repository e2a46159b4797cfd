import type { RegisterButtonConfig } from '../../../domain/register/layout/buttons';
import { resolveNarrowLayout } from '../../../domain/register/layout/narrow-layout';
import type { RegisterLayout } from '../../../domain/register/layout/register-layout';
import { buttonsOf, leavesOf } from './layout-traits';

// A business may place every button by itself, and forget the one without which the others come to nothing.

const sends = ({ id }: RegisterButtonConfig) => id === 'send' || id === 'send_confirm';
const confirms = ({ id }: RegisterButtonConfig) => id === 'confirm' || id === 'send_confirm';

const hasSendPiece = ({ root }: RegisterLayout) => leavesOf(root.children).some(({ type }) => type === 'send');

/** A phone sends what the counter sends: beside its total, unless it has a button of its own for that. */
export function sendsBesideTotal(layout: RegisterLayout): boolean {
  if (hasSendPiece(layout)) return true;
  const { top, tabs } = resolveNarrowLayout(layout);
  const phone = buttonsOf([top, ...tabs].flatMap(({ elements }) => elements));
  return counterButtons(layout).some(sends) && !phone.some(sends);
}

/** Nothing in sight would apply what is typed. */
export const lacksConfirm = (inSight: readonly RegisterButtonConfig[]): boolean => !inSight.some(confirms);

export const counterLacksConfirm = (layout: RegisterLayout): boolean =>
  !hasSendPiece(layout) && lacksConfirm(counterButtons(layout));

const counterButtons = ({ root }: RegisterLayout) =>
  leavesOf(root.children).flatMap((leaf) => (leaf.type === 'button' ? leaf.button : []));
