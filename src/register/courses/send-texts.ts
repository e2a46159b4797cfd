import { counted } from '../../domain/counted';
import type { ButtonColor, ButtonVariant } from '../../ui/kit/controls/button-look';
import type { SubmitOptions } from '../../sync/gestures/kitchen/submit-order';
import type { CourseToSend } from './course-markers-to-send';

export type SendMode = SubmitOptions['mode'];

/** A way to send an order to the kitchen, as its button shows it. */
export interface SendModeSpec {
  mode: SendMode;
  variant: ButtonVariant;
  color: ButtonColor;
  off: boolean;
  title: string;
  line: string;
}

export const dishes = (count: number): string => counted(count, 'piatto', 'piatti');

/** What the kitchen hasn't seen: covers are lines too, but nobody cooks them. */
export interface NewLines {
  newLineCount: number;
  newDishCount: number;
}

export function submitSubtitle({ newLineCount, newDishCount }: NewLines): string {
  if (newLineCount === 0) return 'Niente di nuovo da mandare: ogni riga è già in cucina.';
  if (newDishCount === 0) return 'Di nuovo ci sono solo i coperti';
  return counted(newDishCount, 'piatto nuovo per la cucina', 'piatti nuovi per la cucina');
}

function printLine(newDishCount: number): string {
  if (newDishCount === 0) return 'Stampa i coperti';
  return newDishCount === 1 ? 'Stampa il piatto nuovo' : `Stampa i ${newDishCount} piatti nuovi`;
}

/** From the way used most. */
const WAYS: readonly Pick<SendModeSpec, 'mode' | 'variant' | 'color' | 'title'>[] = [
  { mode: 'print', variant: 'filled', color: 'primary', title: 'Invia e stampa' },
  { mode: 'noprint', variant: 'outlined', color: 'primary', title: 'Invia senza stampare' },
  { mode: 'reprint', variant: 'outlined', color: 'neutral', title: 'Invia e ristampa tutto' },
];

/** The way used most stands at the top of a phone, and on every other screen at the right. */
export function sendButtons(
  { newLineCount, newDishCount }: NewLines,
  firedLineCount: number,
  isPhone: boolean,
): SendModeSpec[] {
  const nothingNew = newLineCount === 0 ? 'Niente di nuovo da mandare' : null;
  const nothingSent = firedLineCount === 0 ? 'Niente ancora in cucina' : null;
  const offLines: Record<SendMode, string | null> = { print: nothingNew, noprint: nothingNew, reprint: nothingSent };
  const lines: Record<SendMode, string> = {
    print: printLine(newDishCount),
    noprint: 'La cucina li vede, niente carta',
    reprint: 'Anche i piatti già in cucina',
  };
  const buttons = WAYS.map((way) => {
    const offLine = offLines[way.mode];
    return { ...way, off: offLine !== null, line: offLine ?? lines[way.mode] };
  });
  return isPhone ? buttons : buttons.reverse();
}

export function courseRowDetail(
  dishCount: number,
  newOutsideCount: number,
  printedAt: CourseToSend['printedAt'],
): string {
  if (dishCount === 0) return 'Nessun piatto dopo questo segue';
  const facts = [dishes(dishCount), printedAt === null ? 'in attesa' : 'già mandato'];
  if (newOutsideCount === 1) facts.push('prima manda l’altro piatto nuovo');
  if (newOutsideCount > 1) facts.push(`prima manda gli altri ${newOutsideCount} piatti nuovi`);
  return facts.join(' · ');
}
