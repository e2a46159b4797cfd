import { PosText } from '../../../ui/kit/text/pos-text';
import { useStored } from '../../../ui/use-stored';
import { extensionPendingText } from './extensions';

export function ExtensionPending({ workId }: { workId: string }) {
  return <PosText weight="medium">{useStored((db) => extensionPendingText(db, workId), [workId])}</PosText>;
}
