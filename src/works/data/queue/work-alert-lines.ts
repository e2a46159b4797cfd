import { counted } from '../../../domain/counted';
import type { WorkAlertSummary } from '../on-device/work-alert-summary';

/** A line of the app bar about field work, and where it leads. */
export interface WorkAlertLine {
  id: string;
  label: string;
  detail: string;
  severity: 'danger' | 'warning';
  target: 'today' | 'queue';
}

type Counts = Pick<WorkAlertSummary, 'toClose' | 'blocked' | 'queueIssues'> & { deadlineText: string | null };

export function workAlertLines({ toClose, blocked, deadlineText, queueIssues }: Counts): WorkAlertLine[] {
  const lines: WorkAlertLine[] = [];
  const works = counted(toClose, 'intervento', 'interventi');
  if (toClose > 0 && blocked) {
    lines.push({
      id: 'work-blocked',
      label: `Bloccato: prima chiudi ${works}`,
      detail: 'Le 72 ore sono scadute. Chiudi gli interventi in ritardo oppure chiedi una proroga.',
      severity: 'danger',
      target: 'today',
    });
  } else if (toClose > 0) {
    lines.push({
      id: 'work-to-close',
      label: `${works} da chiudere${deadlineText ? ` · scade ${deadlineText}` : ''}`,
      detail: 'Tocca per aprire Interventi › Oggi.',
      severity: 'warning',
      target: 'today',
    });
  }
  if (queueIssues > 0) {
    lines.push({
      id: 'work-queue',
      label: `${counted(queueIssues, 'gesto', 'gesti')} da sistemare`,
      detail: 'Alcuni gesti sugli interventi non sono partiti: guardali e ritenta.',
      severity: 'warning',
      target: 'queue',
    });
  }
  return lines;
}
