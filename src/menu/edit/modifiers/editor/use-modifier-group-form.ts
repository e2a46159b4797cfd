import { serverAnswered } from '../../../../api/graphql-executor';
import { useEffect, useState } from 'react';
import { log } from '../../../../platform/log';
import { useObserved } from '../../../../ui/kit/observed';
import { useTill } from '../../../../ui/navigation/till';
import type { ModifierGroupTarget } from '../../access/edit-target';
import { useCardWork } from '../../card/use-card-work';
import { useDraft } from '../../card/use-item-form';
import { OFFLINE, PRODUCTS_UNREAD, SAVING } from '../../rules/off-reasons';
import { draftOfServerGroup, type ModifierGroupDraft } from '../draft/modifier-group-draft';
import { loadModifierSource, setModifierNotice, useModifierSource } from '../source/modifier-source';
import { deleteModifierGroup, PartialSaveError } from '../source/run-modifier-mutations';
import { isSameDraft, ModifierGroupForm } from './modifier-group-form';

export interface ModifierGroupHost {
  online: boolean;
  onClose(): void;
  /** The menu has changed. */
  onDone(): void;
}

const wasBegun = (error: unknown): error is PartialSaveError => error instanceof PartialSaveError && error.applied > 0;

/** The editor of one group, from its opening to its closing. */
export function useModifierGroupForm({ draft: given }: ModifierGroupTarget, host: ModifierGroupHost) {
  const { locationId } = useTill();
  const { online } = host;
  const [form] = useState(() => new ModifierGroupForm(locationId, given));
  const { saved, draft } = useObserved(form);
  const { work, busy, error } = useCardWork(host);

  const source = useModifierSource(locationId);
  const current = source.status === 'ready' ? source.data?.groups.find(({ id }) => id === saved.id) : undefined;
  useEffect(() => {
    if (current && !busy) form.follow(draftOfServerGroup(current));
  }, [form, current, busy]);

  const reason = saveReason({ busy, online, isRead: source.status === 'ready', problem: () => form.problem() });

  const save = async (): Promise<boolean> =>
    reason === undefined &&
    work.run({
      send: () =>
        form
          .save()
          .catch((failure: unknown) => {
            // What was never answered goes on from here with the next try; what was refused is looked at again.
            if (!wasBegun(failure) || (work.isOpen && !serverAnswered(failure.cause))) throw failure;
            log.warn(SAVE_FAILED, failure);
            setModifierNotice(partlySaved(draft.name, failure.message));
          })
          .finally(() => void loadModifierSource(locationId)),
      failed: SAVE_FAILED,
      fallback: 'Modifica non riuscita',
      settledBy: (failure) => (wasBegun(failure) ? failure.message : null),
    });

  const remove = async (): Promise<void> => {
    const { id } = saved;
    if (id === null) return;
    await work.run({
      send: () =>
        deleteModifierGroup(locationId, id, form.commandIdOf('delete')).finally(
          () => void loadModifierSource(locationId),
        ),
      failed: 'modificatori: eliminazione non riuscita',
      fallback: 'Eliminazione non riuscita',
    });
  };

  useDraft(!isSameDraft(draft, saved), reason, save);
  return {
    saved,
    draft,
    source,
    busy,
    error,
    reason,
    save,
    remove,
    /** What is being saved stays as it was sent. */
    change: (edit: (before: ModifierGroupDraft) => ModifierGroupDraft) => {
      if (online && !work.state.get().busy) form.change(edit);
    },
  };
}

const SAVE_FAILED = 'modificatori: salvataggio non riuscito';

const partlySaved = (name: string, why: string) =>
  `«${name.trim()}» salvato solo in parte (${why}). Riaprilo per vedere cosa è rimasto.`;

interface SaveFacts {
  busy: boolean;
  online: boolean;
  isRead: boolean;
  problem(): string | null;
}

function saveReason({ busy, online, isRead, problem }: SaveFacts): string | undefined {
  if (busy) return SAVING;
  if (!online) return OFFLINE;
  if (!isRead) return PRODUCTS_UNREAD;
  return problem() ?? undefined;
}
