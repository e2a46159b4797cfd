const JUMPS = [
  { key: 'cliente', label: 'Cliente' },
  { key: 'lavoro', label: 'Lavoro' },
  { key: 'servizi', label: 'Servizi' },
  { key: 'cronologia', label: 'Cronologia' },
  { key: 'rapporto', label: 'Rapporto' },
] as const;

const TASK_JUMPS = [
  { key: 'chi', label: 'Chi' },
  { key: 'lavoro', label: 'Lavoro' },
  { key: 'checklist', label: 'Checklist' },
  { key: 'cronologia', label: 'Cronologia' },
] as const;

export type Jump = (typeof JUMPS | typeof TASK_JUMPS)[number];

/** The sections that a work's page leads to from its top. */
export function jumpsFor({ isTask, hasChecklist }: { isTask: boolean; hasChecklist: boolean }): readonly Jump[] {
  if (!isTask) return JUMPS;
  return hasChecklist ? TASK_JUMPS : TASK_JUMPS.filter(({ key }) => key !== 'checklist');
}
