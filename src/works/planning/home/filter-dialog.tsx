import { ChoiceDialog } from '../form/choice/choice-dialog';
import { DAY_CHOICES, KIND_LABELS, STATUS_CHOICES, statusChoiceLabel } from './choices';
import { useStatusCounts } from './use-status-counts';
import type { WorkViewFilter } from './view-filter';

export type ChosenFilter = 'choice' | 'kind' | 'day';

export interface FilteredPlace {
  timeZone: string;
  reloadToken: number;
}

interface FilterDialogProps extends FilteredPlace {
  filter: WorkViewFilter;
  onPick: (choice: Partial<WorkViewFilter>) => void;
  onClose: () => void;
}

const choicesOf = (labels: Record<string, string>) => Object.entries(labels).map(([key, label]) => ({ key, label }));

function StatusDialog({ filter, timeZone, reloadToken, ...dialog }: FilterDialogProps) {
  const counts = useStatusCounts(timeZone, reloadToken, filter.kind);
  // They count the works of every name, so they say nothing beside a search.
  const isCounted = counts !== null && filter.search === '';
  const choices = STATUS_CHOICES.map((key) => ({
    key,
    label: isCounted ? `${statusChoiceLabel(key)} · ${counts[key]}` : statusChoiceLabel(key),
  }));
  return <FieldDialog title="Stato" field="choice" filter={filter} choices={choices} {...dialog} />;
}

const KindDialog = (props: FilterDialogProps) => (
  <FieldDialog title="Tipo" field="kind" choices={choicesOf(KIND_LABELS)} {...props} />
);

const DayDialog = (props: FilterDialogProps) => (
  <FieldDialog title="Giorno" field="day" choices={choicesOf(DAY_CHOICES)} {...props} />
);

interface FieldDialogProps extends Pick<FilterDialogProps, 'filter' | 'onPick' | 'onClose'> {
  title: string;
  field: ChosenFilter;
  choices: readonly { key: string; label: string }[];
}

const FieldDialog = ({ title, field, choices, filter, onPick, onClose }: FieldDialogProps) => (
  <ChoiceDialog
    title={title}
    choices={choices}
    selectedKey={filter[field]}
    onPick={(key) => onPick({ [field]: key })}
    onClose={onClose}
  />
);

export const FILTER_DIALOGS = { choice: StatusDialog, kind: KindDialog, day: DayDialog };
