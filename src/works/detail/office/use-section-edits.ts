import { useState } from 'react';
import type { RemoteWork } from '../../../api/operations/works/works';
import type { SectionEdit, WorkPatch } from './section-kit/section-edit';
import type { EditedSection } from './section-order';
import { useOpening } from '../use-opening';
import type { OfficeWrites } from './use-office-writes';

const CHANGED =
  'Intanto qualcun altro l’ha cambiato. «Annulla» ti mostra com’è adesso, «Salva» mette al suo posto quello che hai scritto tu.';

/** One editor is open at a time. */
export function useSectionEdits(work: RemoteWork, { busy, save }: Pick<OfficeWrites, 'busy' | 'save'>) {
  const { opening, open, close } = useOpening<{ section: EditedSection }>();
  const [unsaved, setUnsaved] = useState<typeof opening>(null);
  /** The work that whoever is editing has before them, or has been told of. */
  const [seen, setSeen] = useState(work);
  const start = (section: EditedSection) => {
    setSeen(work);
    open({ section });
  };

  async function saveSeen(patch: WorkPatch): Promise<boolean | string> {
    const saved = await save(patch, seen);
    if (typeof saved === 'boolean') return saved;
    setSeen(saved);
    return CHANGED;
  }

  const editOf = (section: EditedSection, mayEdit: boolean): SectionEdit => ({
    onStart: mayEdit && !opening ? () => start(section) : undefined,
    editing: opening?.section === section,
    busy,
    save: saveSeen,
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
