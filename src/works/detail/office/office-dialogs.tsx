import { useWorkGestures } from '../../data/on-device/use-work-gestures';
import { ExtensionDialog } from '../actions/extension-dialog';
import type { StatusAction } from '../actions/footer-plan';
import { MoreActionsDialog } from '../actions/more-actions-dialog';
import type { OfficePage } from './use-office-page';

/** Whichever dialog of the page is open. */
export function OfficeDialogs({ page }: { page: OfficePage }) {
  const { opening } = page.dialogs;
  if (!opening) return null;
  const close = () => page.dialogs.close(opening);
  switch (opening.kind) {
    case 'more':
      return <MoreActions page={page} onClose={close} />;
    case 'extension':
      return (
        page.local && (
          <Extension page={page} workId={page.local.id} businessId={page.local.businessId} onClose={close} />
        )
      );
    default:
      return null;
  }
}

interface PageDialogProps {
  page: OfficePage;
  onClose: () => void;
}

function MoreActions({ page, onClose }: PageDialogProps) {
  const { facts, writes, dialogs } = page;
  function pick({ key, to }: StatusAction): void {
    if (key === 'cancel' && facts.isTask) return dialogs.open({ kind: 'skip' });
    onClose();
    void (key === 'cancel' ? writes.cancel() : writes.changeStatus(to));
  }
  return (
    <MoreActionsDialog
      actions={facts.plan.secondary}
      busy={writes.busy}
      isTask={facts.isTask}
      onPick={pick}
      onClose={onClose}
      onAskMoreTime={facts.mayAskMoreTime ? () => dialogs.open({ kind: 'extension' }) : undefined}
    />
  );
}

function Extension({ page, workId, businessId, onClose }: PageDialogProps & { workId: string; businessId: string }) {
  const { requestExtension } = useWorkGestures(page.locationId, businessId);
  return (
    <ExtensionDialog
      onSend={(reason, note) => {
        requestExtension({ workId, reason, note });
        onClose();
      }}
      onClose={onClose}
    />
  );
}
