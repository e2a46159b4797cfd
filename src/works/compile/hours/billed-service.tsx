import { View } from 'react-native';
import { hourlyLines } from '../../../domain/works/billed-hours';
import type { FieldLine } from '../../../domain/works/field-work';
import { PosText } from '../../../ui/kit/text/pos-text';
import { RadioRow } from '../../detail/office/sections/plan/radio-row';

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
    <View accessibilityRole="radiogroup">
      <PosText weight="medium">Su quale servizio?</PosText>
      {services.map(({ id, name }) => (
        <RadioRow key={id} label={name} on={id === chosenId} onPress={() => onChoose(id)} />
      ))}
    </View>
  );
}
