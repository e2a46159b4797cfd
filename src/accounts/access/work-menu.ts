import type { PermissionKey } from '../../domain/permission-keys';
import type { AccessRecord } from './business-access';

/** How the field-works area shows in the menus. */
export interface WorkMenu {
  open: boolean;
  label: 'Interventi' | 'Mansionario';
  /** The checklist templates may be edited. */
  checklists: boolean;
}

export const WORK_KEYS: readonly PermissionKey[] = ['workSelf.read', 'work.read'];
export const TASK_KEYS: readonly PermissionKey[] = ['tasks.self', 'tasks.read'];
export const CHECKLISTS_KEY = 'tasks.write';
export const WORK_MENU_CLOSED: WorkMenu = { open: false, label: 'Interventi', checklists: false };

export function workKindsOf({ permissions }: AccessRecord): { interventions: boolean; tasks: boolean } {
  const holdsOneOf = (keys: readonly PermissionKey[]) => keys.some((key) => permissions.includes(key));
  return { interventions: holdsOneOf(WORK_KEYS), tasks: holdsOneOf(TASK_KEYS) };
}

export function workMenuOf(access: AccessRecord): WorkMenu {
  const { interventions, tasks } = workKindsOf(access);
  return {
    open: interventions || tasks,
    label: tasks && !interventions ? 'Mansionario' : 'Interventi',
    checklists: access.permissions.includes(CHECKLISTS_KEY),
  };
}

export const canUseWork = (access: AccessRecord): boolean => workMenuOf(access).open;

export const goToWorkLabel = (label: string): string =>
  label === 'Mansionario' ? 'Vai al mansionario' : 'Vai a interventi';

/** What the works area gets to see of somebody's permissions: all of them. */
export const workPermissionsFor = (permissions: readonly PermissionKey[]): readonly PermissionKey[] => permissions;
