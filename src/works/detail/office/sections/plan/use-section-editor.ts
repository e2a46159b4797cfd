import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import type { SectionEdit } from '../../section-kit/section-edit';
import type { PatchResult } from './work-patches';

interface SectionEditor<Known, Draft extends Known> {
  edit: SectionEdit;
  /** What the work holds when the editor opens, and what the editor shows of it then. */
  open: () => { from: Known; draft: Draft };
  isDirty: (from: Known, draft: Draft) => boolean;
  patchOf: (from: Known, draft: Draft) => PatchResult;
}

/** The draft of a section, from its opening to the answer that closes it. */
export function useSectionEditor<Known, Draft extends Known>(editor: SectionEditor<Known, Draft>) {
  const { edit, open, isDirty, patchOf } = editor;
  const [opened] = useState(open);
  const [from, setFrom] = useState(opened.from);
  const [draft, setDraft] = useState(opened.draft);
  const [isTried, setTried] = useState(false);
  /** Why it wasn't saved, though nothing was wrong with it. */
  const [told, setTold] = useState<string | null>(null);
  const latest = useRef(draft);
  useLayoutEffect(() => {
    latest.current = draft;
  });

  const dirty = isDirty(from, draft);
  const tellDirty = useEffectEvent(edit.onDirty);
  useEffect(() => tellDirty(dirty), [dirty]);

  const built = patchOf(from, draft);
  const problem = isTried && !built.ok ? built.problem : told;

  async function save(): Promise<void> {
    setTried(true);
    setTold(null);
    const saved = built.ok && (await edit.save(built.patch));
    if (typeof saved === 'string') setTold(saved);
    if (saved !== true) return;
    // Whoever typed on while it was being saved still has that to save.
    if (latest.current === draft) edit.onClose();
    else setFrom(draft);
  }

  return {
    from,
    draft,
    change: (changes: Partial<Draft>) => setDraft((before) => ({ ...before, ...changes })),
    footer: { dirty, problem, busy: edit.busy, onCancel: edit.onClose, onSave: () => void save() },
  };
}
