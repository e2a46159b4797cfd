import { useState } from 'react';
import { useNow } from '../use-now';
import { officeFacts } from './office-facts';
import type { OfficeDialog, ShownWork } from './office-view';
import { useJumps } from './use-jumps';
import { useOfficeWrites } from './use-office-writes';
import { useOpening } from './use-opening';
import { useSectionEdits } from './use-section-edits';

/** All that the parts of the page share. */
export function useOfficePage({ reload, ...view }: ShownWork) {
  const { locationId, workId, local } = view;
  const writes = useOfficeWrites({ locationId, workId, isOnDevice: local !== null, reload });
  const edits = useSectionEdits(writes);
  const dialogs = useOpening<OfficeDialog>();
  const [isWritingNote, setWritingNote] = useState(false);
  const [hasUnsavedAnswers, setUnsavedAnswers] = useState(false);
  const jumps = useJumps();
  const now = useNow(view.work);
  const facts = officeFacts({ ...view, locked: writes.isLocked }, now);

  function onPrimary(): void {
    switch (facts.plan.primary?.kind) {
      case 'complete':
        return dialogs.open({ kind: 'record', markDone: true });
      case 'close':
        return void writes.changeStatus('done');
      case 'schedule':
        if (edits.openSection) return;
        edits.start('quando');
        return jumps.jumpTo('quando');
    }
  }

  return {
    ...view,
    now,
    facts,
    writes,
    edits,
    dialogs,
    jumps,
    isWritingNote,
    setWritingNote,
    hasUnsavedAnswers,
    setUnsavedAnswers,
    onPrimary,
    /** Another page in the place of this one would lose something. */
    isHeld: edits.openSection !== null || dialogs.opening !== null || hasUnsavedAnswers || isWritingNote,
  };
}

export type OfficePage = ReturnType<typeof useOfficePage>;
