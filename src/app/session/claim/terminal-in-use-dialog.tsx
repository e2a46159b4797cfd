import { StyleSheet, View } from 'react-native';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { Stack } from '../../../ui/kit/layout/stack';
import { PosDialog } from '../../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors, shape, spacing } from '../../../ui/kit/theme';
import type { TerminalInUsePrompt } from './in-use-prompt';

interface TerminalInUseDialogProps {
  prompt: TerminalInUsePrompt | null;
  busy: boolean;
  error?: string | null;
  /** In place of the prompt's title, for a till that isn't the hub. */
  tillTitle?: string;
  onChoose: (choice: 'take_over' | 'cancel') => void;
}

export function TerminalInUseDialog({ prompt, busy, error = null, tillTitle, onChoose }: TerminalInUseDialogProps) {
  const wait = busy ? 'Attendi…' : null;
  const cancel = () => onChoose('cancel');
  return (
    <PosDialog
      visible={prompt !== null}
      problem={error}
      title={(prompt?.kind === 'till' && tillTitle) || (prompt?.title ?? '')}
      page={prompt?.device}
      onDismiss={busy ? undefined : cancel}
      actions={
        <PosButton label={prompt?.confirmLabel ?? ''} disabledReason={wait} onPress={() => onChoose('take_over')} />
      }
      cancel={<PosButton label="Annulla" variant="outlined" color="neutral" disabledReason={wait} onPress={cancel} />}
    >
      {prompt && (
        <Stack gap="md">
          <View style={styles.holder}>
            <PosText>
              {prompt.holderLead}
              <PosText weight="bold">{prompt.device}</PosText>
            </PosText>
            {prompt.lastUsed && <PosText tone="muted">{prompt.lastUsed}</PosText>}
          </View>
          <PosText>{prompt.text}</PosText>
          <PosText variant="caption" tone="muted">
            {prompt.note}
          </PosText>
        </Stack>
      )}
    </PosDialog>
  );
}

const styles = StyleSheet.create({
  holder: { padding: spacing.md, borderRadius: shape.card, backgroundColor: colors.surfaceSoft },
});
