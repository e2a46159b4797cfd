import { useState } from 'react';
import type { SectionEdit } from './section-kit/section-edit';
import type { EditedSection } from './section-order';
import { useOpening } from '../use-opening';

/** One editor is open at a time. */
export function useSectionEdits({ busy, save }: Pick<SectionEdit, 'busy' | 'save'>) {
  const { opening, open, close } = useOpening<{ section: EditedSection }>();
  const [unsaved, setUnsaved] = useState<typeof opening>(null);
  const start = (section: EditedSection) => open({ section });

  const editOf = (section: EditedSection, mayEdit: boolean): SectionEdit => ({
    onStart: mayEdit && !opening ? () => start(section) : undefined,
    editing: opening?.section === section,
    busy,
    save,
    onClose: () => opening && close(opening),
    onDirty: (isUnsaved) => setUnsaved((now) => (isUnsaved ? opening : now === opening ? null : now)),
  });

  return {
    openSection: opening?.section ?? null,
    isUnsaved: opening !== null && unsaved === opening,
    start,
    editOf,
  };
}
