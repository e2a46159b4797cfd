import type { FieldWork } from '../../../domain/works/field-work';
import { useTill } from '../../../ui/navigation/till';
import { useWorkGestures } from '../../data/on-device/use-work-gestures';
import { ExtensionDialog } from '../actions/extension-dialog';
import type { StatusAction } from '../actions/footer-plan';
import { MoreActionsDialog } from '../actions/more-actions-dialog';
import { CustomerStepper } from '../complete-customer/customer-stepper';
import { HoursDialog } from './dialogs/hours-dialog';
import { AddLineDialog, EditLineDialog } from './dialogs/line-dialog';
import { RecordWorkDialog } from './dialogs/record-work/record-work-dialog';
import { SkipTaskDialog } from './dialogs/skip-task-dialog';
import type { OfficePage } from './use-office-page';

/** Whichever dialog of the page is open. */
export function OfficeDialogs({ page }: { page: OfficePage }) {
  const { workId, timeZone, work, local, mutations, facts, writes } = page;
  const { opening, close } = page.dialogs;
  if (!opening) return null;
  const onClose = () => close(opening);
  const onDone = (notice?: string) => {
    onClose();
    void writes.changedByDialog(notice ?? null);
  };
  const { caps, customer } = facts;
  const onStale = () => void writes.reread();
  const given = { mutations, workId, lines: work.lines, onDone, onClose, onStale };
  switch (opening.kind) {
    case 'record':
      return (
        <RecordWorkDialog
          {...{ mutations, timeZone, work, caps, onDone, onStale, onClose }}
          office={caps.priority}
          customerToComplete={customer?.lite ?? false}
          markDoneFirst={opening.markDone}
        />
      );
    case 'addLine':
      return <AddLineDialog {...given} canSeePrices={caps.prices} />;
    case 'editLine':
      return <EditLineDialog {...given} line={opening.line} />;
    case 'hours':
      return <HoursDialog {...given} timeZone={timeZone} segment={opening.segment} />;
    case 'skip': {
      const skip = (reason: string) => void writes.skip(reason).then(onClose);
      return <SkipTaskDialog busy={writes.busy} onSkip={skip} onClose={onClose} />;
    }
    case 'more':
      return <MoreActions page={page} onClose={onClose} />;
    case 'extension':
      return local && <Extension work={local} onClose={onClose} />;
    case 'customer': {
      const onPromoted = () => {
        onClose();
        page.onCustomersChanged();
      };
      return customer && <CustomerStepper {...{ customer, onPromoted, onClose }} office={caps.officeCustomerWrite} />;
    }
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

function Extension({ work, onClose }: { work: FieldWork; onClose: () => void }) {
  const { requestExtension } = useWorkGestures(useTill().locationId, work.businessId);
  return (
    <ExtensionDialog
      onSend={(reason, note) => {
        requestExtension({ workId: work.id, reason, note });
        onClose();
      }}
      onClose={onClose}
    />
  );
}
