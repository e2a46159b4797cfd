import { View } from 'react-native';
import type { ContractCheckResult } from '../../../store/db/contract-checks';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { Stack } from '../../../ui/kit/layout/stack';
import { PosDialog } from '../../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../../ui/kit/text/pos-text';

/** What the database of this very device can do, for whoever knows where to press. */
export function LocalChecksDialog({ checks, onClose }: { checks: ContractCheckResult[] | null; onClose: () => void }) {
  return (
    <PosDialog
      visible={checks !== null}
      title="Prove del database locale"
      onDismiss={onClose}
      cancel={<PosButton label="Chiudi" variant="outlined" color="neutral" onPress={onClose} />}
    >
      <Stack>
        {checks?.map(({ name, ok, detail }) => (
          <View key={name}>
            <PosText tone={ok ? 'default' : 'danger'}>{`${ok ? '✓' : '✗'} ${name}`}</PosText>
            <PosText variant="caption" tone="muted">
              {detail}
            </PosText>
          </View>
        ))}
      </Stack>
    </PosDialog>
  );
}
