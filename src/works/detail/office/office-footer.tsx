import { StyleSheet } from 'react-native';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { Stack } from '../../../ui/kit/layout/stack';
import { DETAIL_ACTION_DP } from '../../../ui/kit/sizes';
import { PosText } from '../../../ui/kit/text/pos-text';
import { ErrorBanner } from '../../planning/form/error-banner';
import { ExtensionPending } from '../actions/extension-pending';
import { DetailFooter } from '../detail-footer';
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
  const hasButtons = plan.canRecord || plan.primary !== null;
  const hasMessages = isExtensionPending || notice !== null || problem !== null || error != null;
  if (!hasMore && !hasButtons && !hasMessages) return null;

  const editingFirst = isEditing ? 'Finisci o annulla prima la modifica aperta.' : null;
  const messages = hasMessages && (
    <Stack gap="xs">
      {isExtensionPending && <ExtensionPending workId={workId} />}
      {notice !== null && <PosText accessibilityRole="alert">{notice}</PosText>}
      {problem !== null && (
        <PosText accessibilityRole="alert" tone="danger">
          {problem}
        </PosText>
      )}
      <ErrorBanner error={error} />
    </Stack>
  );
  return (
    <DetailFooter messages={messages} onMore={hasMore ? onMore : null}>
      {plan.canRecord && (
        <PosButton
          label="Registra"
          variant="outlined"
          color="neutral"
          disabledReason={editingFirst}
          onPress={onRecord}
          style={styles.record}
        />
      )}
      {plan.primary && (
        <PosButton
          label={plan.primary.label}
          disabledReason={busy ? 'Un attimo…' : editingFirst}
          onPress={onPrimary}
          style={styles.primary}
        />
      )}
    </DetailFooter>
  );
}

const styles = StyleSheet.create({
  record: { flexGrow: 1, flexBasis: 'auto', minHeight: DETAIL_ACTION_DP },
  primary: { flexGrow: 1.7, flexBasis: 'auto', minHeight: DETAIL_ACTION_DP },
});
