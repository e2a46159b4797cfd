import { useState } from 'react';
import { log } from '../../../platform/log';
import { useTill } from '../../../ui/navigation/till';
import { EDIT_MODE_OFFLINE_TEXT } from '../access/edit-capabilities';
import { editFailureText } from '../rules/edit-failure-text';
import { mergeReorder } from '../rules/link-order';
import { useMenuEdit, type MenuEditSession } from './menu-edit-session';

interface ReorderedMenu {
  session: MenuEditSession;
  online: boolean;
}

const NOTHING_DROPPED: ReadonlyMap<string, readonly string[]> = new Map();

/**
 * One order at a time goes to the cloud. What was dropped stays where it was put until the till has the menu with it: the
 * next tile may be dragged before that, and starts from what is seen. What the cloud doesn't take is put back as it was.
 */
export function useReordering({ session, online }: ReorderedMenu) {
  const { locationId } = useTill();
  const { resyncing } = useMenuEdit(session);
  const [dropped, setDropped] = useState(NOTHING_DROPPED);
  const [isSaving, setSaving] = useState(false);
  if (dropped.size > 0 && !isSaving && !resyncing) setDropped(NOTHING_DROPPED);

  const refuse = (message: string) => session.tell({ title: 'Ordine non salvato', message });
  const save = async (listId: string, order: readonly string[], send: () => Promise<void>) => {
    if (!online) return refuse(`${EDIT_MODE_OFFLINE_TEXT}. È tornato quello di prima.`);
    setSaving(true);
    setDropped(new Map(dropped).set(listId, order));
    try {
      await send();
      session.resync(locationId);
    } catch (error) {
      log.warn('modifica menu: riordino non riuscito', error);
      setDropped(dropped);
      refuse(`È tornato quello di prima. ${editFailureText(error)}`.trim());
    } finally {
      setSaving(false);
    }
  };
  const asDropped = <Item extends { id: string }>(listId: string | undefined, items: readonly Item[]): Item[] => {
    const byId = new Map(items.map((item) => [item.id, item]));
    return mergeReorder([...byId.keys()], dropped.get(listId ?? '') ?? []).map((id) => byId.get(id)!);
  };
  return { asDropped, isSaving, save };
}
