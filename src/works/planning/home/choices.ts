import type { WorkListKind } from '../../../domain/works/lists/create-action';
import { WORK_STATUS_ORDER } from '../../../domain/works/work-status';
import { STATUS_PRESENTATION } from '../../status/status-presentation';
import type { DayChoice, StatusChoice } from './view-filter';

export const STATUS_CHOICES: readonly StatusChoice[] = ['all', 'overdue', ...WORK_STATUS_ORDER];

export function statusChoiceLabel(choice: StatusChoice): string {
  if (choice === 'all') return 'Tutti';
  return choice === 'overdue' ? 'In ritardo' : STATUS_PRESENTATION[choice].label;
}

// In the order in which they are offered.

export const KIND_LABELS: Record<WorkListKind, string> = {
  interventions: 'Interventi',
  tasks: 'Mansioni',
  all: 'Tutti',
};

export const DAY_CHOICES: Record<DayChoice, string> = {
  all: 'Tutti i giorni',
  today: 'Oggi',
  tomorrow: 'Domani',
  week: 'Questa settimana',
  unplanned: 'Senza data',
};
