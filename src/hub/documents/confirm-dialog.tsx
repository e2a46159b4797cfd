import { useState } from 'react';
import { StyleSheet } from 'react-native';
import type { HubEntry } from '../../print/stack/hub-entry';
import { describeEntry } from '../../print/texts/describe-job';
import { ACTION_IN_PROGRESS_TEXT } from '../../print/texts/off-reasons';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { PosTextInput } from '../../ui/kit/controls/pos-text-input';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../ui/kit/text/pos-text';
import { spacing } from '../../ui/kit/theme';
import { CONFIRMATIONS, documentPhrase, type ConfirmedAction } from './confirmations';
import { ROW_ACTIONS } from './row-actions';

interface ConfirmDialogProps {
  action: ConfirmedAction;
  entry: HubEntry;
  busy: boolean;
  /** Why this operator can't. */
  offReason?: string | null;
  /** What came of the last try. */
  problem?: string | null;
  /** Null without a reason. */
  onConfirm: (reason: string | null) => void;
  onCancel: () => void;
}

export function ConfirmDialog({ action, entry, busy, offReason, problem, onConfirm, onCancel }: ConfirmDialogProps) {
  const [reason, setReason] = useState('');
  const { title, lines } = CONFIRMATIONS[action];
  return (
    <PosDialog
      visible
      page={entry.error ?? ''}
      title={title(documentPhrase(entry))}
      text={describeEntry(entry)}
      problem={problem}
      onDismiss={onCancel}
      actions={
        <PosButton
          label={ROW_ACTIONS[action].label}
          color={action === 'discard' ? 'error' : 'primary'}
          disabledReason={offReason ?? (busy ? ACTION_IN_PROGRESS_TEXT : null)}
          onPress={() => onConfirm(reason.trim() || null)}
        />
      }
      cancel={<PosButton label="Annulla" variant="outlined" color="neutral" onPress={onCancel} />}
    >
      {lines(entry).map(
        (line) =>
          line && (
            <PosText
              key={line.text}
              tone={line.tone}
              weight={line.tone === 'danger' ? 'medium' : 'regular'}
              style={styles.line}
            >
              {line.text}
            </PosText>
          ),
      )}
      {action === 'discard' && (
        <PosTextInput
          value={reason}
          onChangeText={setReason}
          placeholder="Motivo (facoltativo)"
          accessibilityLabel="Motivo"
        />
      )}
    </PosDialog>
  );
}

const styles = StyleSheet.create({ line: { marginBottom: spacing.sm } });
