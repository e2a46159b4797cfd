import { useEffect, useState } from 'react';
import { messageOf } from '../../domain/message-of';
import { hubService } from '../../links/hub/hub';
import type { HubEntry } from '../../print/stack/hub-entry';
import { documentToDiscard } from '../../print/unsettled/document-in-doubt';
import { useObserved } from '../../ui/kit/observed';
import { useOneAtATime } from '../../ui/use-one-at-a-time';
import { ConfirmDialog } from '../documents/confirm-dialog';
import { documentRights } from '../documents/row-actions';

const close = () => documentToDiscard.set(null);

/** A document that failed is given up, on whatever page somebody says so. */
export function DiscardPrompt() {
  const entry = useObserved(documentToDiscard);
  // The next session may be another till's.
  useEffect(() => close, []);
  return entry && <DiscardQuestion key={entry.id} entry={entry} />;
}

function DiscardQuestion({ entry }: { entry: HubEntry }) {
  const [problem, setProblem] = useState<string | null>(null);
  const [busy, run] = useOneAtATime();
  const hub = hubService.getHubDeps();
  if (!hub) return null;
  const discard = (reason: string | null) =>
    run(async () => {
      setProblem(null);
      const failure = await hub.receipts
        .discard(entry.id, reason)
        .then((result) => (result.ok ? null : result.error), messageOf);
      if (failure === null) close();
      else setProblem(failure);
    });
  return (
    <ConfirmDialog
      action="discard"
      entry={entry}
      busy={busy}
      offReason={documentRights(hub, busy).discardReason}
      problem={problem}
      onConfirm={(reason) => void discard(reason)}
      onCancel={close}
    />
  );
}
