import type { WorkStatus } from '../../domain/works/work-status';
import { colors } from '../../ui/kit/theme';
import type { Tone } from '../../ui/pages/pill';

interface StatusPresentation {
  label: string;
  tone: Tone;
  background: string;
  foreground: string;
}

const NEUTRAL = { tone: 'neutral', background: colors.pressed, foreground: colors.muted } as const;

export const STATUS_PRESENTATION: Readonly<Record<WorkStatus, StatusPresentation>> = {
  to_schedule: { label: 'Da pianificare', ...NEUTRAL },
  scheduled: { label: 'Pianificato', tone: 'info', background: colors.infoSoft, foreground: colors.infoStrong },
  in_progress: {
    label: 'In corso',
    tone: 'warning',
    background: colors.warningSoft,
    foreground: colors.warningStrong,
  },
  on_hold: { label: 'Sospeso', tone: 'danger', background: colors.dangerSoft, foreground: colors.dangerStrong },
  done: { label: 'Fatto', tone: 'success', background: colors.successSoft, foreground: colors.success },
  canceled: { label: 'Annullato', ...NEUTRAL },
};

/** A status that came after this version of the till shows as one that is still to be planned. */
export const presentationOf = (status: string): StatusPresentation =>
  Object.hasOwn(STATUS_PRESENTATION, status)
    ? STATUS_PRESENTATION[status as WorkStatus]
    : STATUS_PRESENTATION.to_schedule;
