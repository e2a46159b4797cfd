export type WorkListKind = 'all' | 'tasks' | 'interventions';
export type WorkCreateAction = 'ask' | 'create_task' | 'create_intervention' | 'none';

/** What the create button of a list does: the list's own kind of work first, the other kind when only that is allowed. */
export function resolveWorkCreateAction(
  list: WorkListKind,
  mayCreate: { interventions: boolean; tasks: boolean },
): WorkCreateAction {
  const { interventions, tasks } = mayCreate;
  if (interventions && tasks) {
    if (list === 'all') return 'ask';
    return list === 'tasks' ? 'create_task' : 'create_intervention';
  }
  if (interventions) return 'create_intervention';
  return tasks ? 'create_task' : 'none';
}
