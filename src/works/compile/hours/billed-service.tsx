import { hourlyLines } from '../../../domain/works/billed-hours';
import type { FieldLine } from '../../../domain/works/field-work';
import { PosText } from '../../../ui/kit/text/pos-text';
import { Choice } from './choice';

interface BilledServiceProps {
  lines: readonly Pick<FieldLine, 'hourly' | 'id' | 'name' | 'quantityMode'>[];
  chosenId: string | null;
  onChoose: (lineId: string) => void;
}

/** Said to whoever goes on without having chosen. */
export const CHOOSE_SERVICE = 'Scegli su quale servizio vanno le ore.';

/** Asks which service the hours are billed with; where there is no choice, it only names it. */
export function BilledService({ lines, chosenId, onChoose }: BilledServiceProps) {
  const services = hourlyLines(lines);
  if (services.length === 0) return null;
  if (services.length === 1) return <PosText tone="muted">Vanno su «{services[0]!.name}».</PosText>;
  return (
    <Choice
      question="Su quale servizio?"
      options={services.map(({ id, name }) => ({ label: name, on: id === chosenId, onPress: () => onChoose(id) }))}
    />
  );
}
