import type { UpdateWorkInput } from '../../../../api/operations/works/work-changes';
import type { StaffChange } from '../../../data/online/work-mutations';

/** Only the fields that changed. */
export type WorkPatch = Omit<UpdateWorkInput, 'id' | 'assignedStaffIds'> & { staff?: StaffChange };

/**
 * What a section needs to edit its part of the work. Each opening of an editor has its own: once that editor is closed,
 * `onClose` and `onDirty` do nothing any more, however late they are called.
 */
export interface SectionEdit {
  /** Only while this section may be edited and no other one is. */
  onStart?: () => void;
  editing: boolean;
  /** A change of the page is on its way to the cloud. */
  busy: boolean;
  onClose: () => void;
  onDirty: (unsaved: boolean) => void;
  /**
   * True once the cloud has taken the change and the work was read again; the section then closes its editor. A text says why
   * nothing has changed yet.
   */
  save: (patch: WorkPatch) => Promise<boolean | string>;
}
