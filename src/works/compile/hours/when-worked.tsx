import type { FieldWork } from '../../../domain/works/field-work';
import { dayAndTimesLabel, periodsLabel } from '../../../domain/works/labels/time-labels';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { FormPart } from '../../../ui/kit/forms/form-scroll';
import { PosText } from '../../../ui/kit/text/pos-text';
import { Choice } from './choice';
import { hoursByPerson, type Hours } from './own-hours';
import type { HoursPage } from './use-hours-window';

interface WhenWorkedProps {
  work: FieldWork;
  timeZone: string;
  page: HoursPage;
  onMore: () => void;
  onChoose: (hours: Hours) => void;
  onNothing: () => void;
}

/** Asks whether there are hours to add to those that are told, and where the plan doesn't say it, when they were. */
export function WhenWorked({ work, timeZone, page, onMore, onChoose, onNothing }: WhenWorkedProps) {
  const { openedAt, staffMemberId, recorded, segment, choices, isChosen, isAsked } = page;
  if (!isAsked && choices.length === 0) return null;
  const last = recorded.at(-1);
  return (
    <FormPart name="when">
      {isAsked && last && (
        <Choice
          question={`Hai già registrato ${periodsLabel([last], timeZone, openedAt)}. Hai lavorato anche dopo?`}
          options={[{ label: 'Sì, aggiungi altre ore', on: !segment, onPress: onMore }]}
        />
      )}
      {isAsked && !last && (
        <PosText weight="medium">
          Ore già registrate: {hoursByPerson(work, staffMemberId, timeZone, openedAt)}. Hai lavorato anche tu?
        </PosText>
      )}
      {choices.length > 0 && (
        <Choice
          question="Quando ci hai lavorato?"
          options={choices.map((hours) => ({
            label: dayAndTimesLabel(hours, timeZone, openedAt),
            on: isChosen(hours),
            onPress: () => onChoose(hours),
          }))}
        />
      )}
      {isAsked && (
        <PosButton
          label={last ? 'No, nient’altro' : 'No, io no'}
          color="neutral"
          variant="outlined"
          onPress={onNothing}
        />
      )}
    </FormPart>
  );
}
