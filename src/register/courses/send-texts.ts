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

export const dishes = (count: number): string => (count === 1 ? '1 piatto' : `${count} piatti`);

export function submitSubtitle(newLineCount: number): string {
  if (newLineCount === 0) return 'Niente di nuovo da mandare: ogni riga è già in cucina.';
  return newLineCount === 1 ? '1 piatto nuovo per la cucina' : `${newLineCount} piatti nuovi per la cucina`;
}

/** From the one used most: at the top of a phone, at the right of every other screen. */
export function sendButtons(newLineCount: number, firedLineCount: number, isPhone: boolean): SendModeSpec[] {
  const nothingNew = newLineCount === 0 && 'Niente di nuovo da mandare';
  const newLines = newLineCount === 1 ? 'Stampa il piatto nuovo' : `Stampa i ${newLineCount} piatti nuovi`;
  const nothingSent = firedLineCount === 0 && 'Niente ancora in cucina';
  const buttons: SendModeSpec[] = [
    {
      mode: 'print',
      variant: 'filled',
      color: 'primary',
      off: nothingNew !== false,
      title: 'Invia e stampa',
      line: nothingNew || newLines,
    },
    {
      mode: 'noprint',
      variant: 'outlined',
      color: 'primary',
      off: nothingNew !== false,
      title: 'Invia senza stampare',
      line: nothingNew || 'La cucina li vede, niente carta',
    },
    {
      mode: 'reprint',
      variant: 'outlined',
      color: 'neutral',
      off: nothingSent !== false,
      title: 'Invia e ristampa tutto',
      line: nothingSent || 'Anche i piatti già in cucina',
    },
  ];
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
