import { useState } from 'react';
import type { RemoteLine, RemoteSegment } from '../../../../api/operations/works/works';
import type { WorkMutations } from '../../../data/online/work-mutations';
import { problemOf } from '../../../planning/form/problem-of';
import { useWriter } from '../../../planning/form/use-writer';

export interface ShownDialogProps {
  mutations: WorkMutations;
  workId: string;
  /** Those of the work. */
  lines: readonly RemoteLine[];
  /** With what is still to be said; also called when the dialog was closed before the answer came. */
  onDone: (notice?: string) => void;
  /** The page beneath shows something else than there is, or may do so. */
  onStale: () => void;
  onClose: () => void;
}

interface ShownPart<Part> extends Pick<ShownDialogProps, 'lines' | 'mutations' | 'onDone' | 'onStale' | 'workId'> {
  shown: Part;
  /** How a line or hours stand, in a few words. */
  labelOf: (part: Part) => string;
}

/**
 * A line or hours that a dialog changes while they are as it shows them. When others have changed them, it goes on from there
 * and keeps what was typed.
 */
export function useShown<Part extends RemoteLine | RemoteSegment>({ mutations, workId, ...given }: ShownPart<Part>) {
  const { labelOf, onDone, onStale } = given;
  const { busy, error, run } = useWriter();
  const [part, setPart] = useState(given.shown);
  const [known] = useState(given.lines);
  const [wrong, setWrong] = useState<string | null>(null);

  /** What the change answers as a text is told. */
  async function write(change: () => Promise<unknown>): Promise<void> {
    setWrong(null);
    const result = await run(async () => {
      const now = await mutations.partNow(workId, part, known);
      const isAsShown = JSON.stringify(now) === JSON.stringify(part);
      return isAsShown ? { told: await change() } : { now };
    });
    // A change whose answer was lost may have been made all the same.
    if (!result.ok) return onStale();
    if ('told' in result.value) return onDone(typeof result.value.told === 'string' ? result.value.told : undefined);
    const { now } = result.value;
    setWrong(now ? `Intanto qualcun altro l’ha cambiato: adesso è ${labelOf(now)}. ${AGAIN}` : GONE);
    if (now) setPart(now);
    onStale();
  }

  return { part, saving: busy ? 'Sto salvando…' : null, problem: problemOf(wrong, error), setWrong, write };
}

export const AGAIN = 'Se serve ancora quello che hai scritto, premi di nuovo.';
const GONE = 'Intanto qualcun altro l’ha tolto. Se serve ancora, chiudi e aggiungilo di nuovo.';
