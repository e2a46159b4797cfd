/** The sections with an editor. */
export type EditedSection = 'dove' | 'quando' | 'lavoro' | 'chi';

export type SectionKey =
  | EditedSection
  | 'cliente'
  | 'contatti'
  | 'contratto'
  | 'priorita'
  | 'checklist'
  | 'servizi'
  | 'cronologia'
  | 'rapporto';

interface SectionColumns {
  /** Beside the main ones in a wide window, else above them. */
  side: readonly SectionKey[];
  main: readonly SectionKey[];
}

const INTERVENTION: SectionColumns = {
  side: ['cliente', 'dove', 'contatti', 'quando', 'chi', 'contratto', 'priorita'],
  main: ['lavoro', 'servizi', 'cronologia', 'rapporto'],
};
const TASK: SectionColumns = { side: ['chi', 'quando'], main: ['lavoro', 'checklist', 'cronologia'] };
const TASK_WITHOUT_QUESTIONS: SectionColumns = { ...TASK, main: ['lavoro', 'cronologia'] };

export function sectionColumns({ isTask, hasChecklist }: { isTask: boolean; hasChecklist: boolean }): SectionColumns {
  if (!isTask) return INTERVENTION;
  return hasChecklist ? TASK : TASK_WITHOUT_QUESTIONS;
}
