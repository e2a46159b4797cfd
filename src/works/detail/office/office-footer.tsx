import { PosText } from '../../../ui/kit/text/pos-text';
import { PageFooter } from '../../../ui/pages/page-footer';
import { ErrorBanner } from '../../planning/form/error-banner';
import { ExtensionPending } from '../actions/extension-pending';
import type { OfficeFacts } from './office-facts';
import type { OfficeWrites } from './use-office-writes';

interface OfficeFooterProps {
  workId: string;
  facts: OfficeFacts;
  writes: Pick<OfficeWrites, 'busy' | 'error' | 'notice'>;
  /** What keeps the page from being saved. */
  problem: string | null;
  /** Somebody is editing a section. */
  isEditing: boolean;
  onRecord: () => void;
  onPrimary: () => void;
  onMore: () => void;
}

/** Also shows without any action when there is something to say. */
export function OfficeFooter({ workId, facts, writes, problem, isEditing, ...actions }: OfficeFooterProps) {
  const { onRecord, onPrimary, onMore } = actions;
  const { plan, mayAskMoreTime, isExtensionPending } = facts;
  const { busy, error, notice } = writes;
  const hasMore = plan.secondary.length > 0 || mayAskMoreTime;
  const editingFirst = isEditing ? 'Finisci o annulla prima la modifica aperta.' : null;
  const told = (isExtensionPending || notice !== null || error != null) && (
    <>
      {isExtensionPending && <ExtensionPending workId={workId} />}
      {notice !== null && <PosText accessibilityRole="alert">{notice}</PosText>}
      <ErrorBanner error={error} />
    </>
  );
  return (
    <PageFooter
      problem={problem}
      hint={told}
      actions={[
        plan.canRecord && { label: 'Registra', disabledReason: editingFirst, onPress: onRecord },
        plan.primary && {
          isMain: true,
          label: plan.primary.label,
          disabledReason: editingFirst ?? (busy ? 'Un attimo…' : null),
          onPress: onPrimary,
        },
        hasMore && { label: 'Altro', icon: 'ellipsis-vertical', onPress: onMore },
      ]}
    />
  );
}
