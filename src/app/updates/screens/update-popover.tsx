import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { useTillAccounts } from '../../../accounts/session/linked-accounts/till-accounts';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { UPDATE_POPOVER_WIDTH_DP } from '../../../ui/kit/sizes';
import { Popover } from '../../../ui/kit/surfaces/popover';
import { PosText } from '../../../ui/kit/text/pos-text';
import { spacing } from '../../../ui/kit/theme';
import type { ShownUpdate } from '../app-updates';
import { useShownUpdate, useUpdates } from './update-provider';

export const UPDATE_TEXTS = {
  native: {
    icon: 'download',
    label: 'Aggiornamento disponibile',
    title: 'È disponibile una nuova versione',
    body: 'Si installa dallo store e ci vuole circa un minuto.',
    later: 'Non ora',
    confirm: 'Aggiorna',
  },
  ota: {
    icon: 'refresh-cw',
    label: 'Aggiornamento pronto',
    title: 'Aggiornamento pronto',
    body: "Si applica da solo alla prossima apertura dell'app.",
    later: 'Più tardi',
    confirm: 'Riavvia ora',
  },
} as const;

const SAFE = {
  till: 'I conti aperti restano al sicuro.',
  employee: 'Le modifiche fatte restano al sicuro.',
};

/** In the coordinates of the window. */
export interface Corner {
  right: number;
  bottom: number;
}

interface UpdatePopoverProps {
  chip: NonNullable<ShownUpdate['chip']>;
  under: Corner;
  onClose: () => void;
}

export function UpdatePopover({ chip, under, onClose }: UpdatePopoverProps) {
  const updates = useUpdates();
  const { audience, outcomeText } = useShownUpdate();
  const { locked } = useTillAccounts();
  const window = useWindowDimensions();
  const width = Math.min(UPDATE_POPOVER_WIDTH_DP, window.width - 2 * spacing.md);
  const right = Math.min(Math.max(under.right, spacing.md + width), window.width - spacing.md);
  const { title, body, later, confirm } = UPDATE_TEXTS[chip.source];
  return (
    <Popover
      visible={!locked}
      label={title}
      closeLabel={later}
      onClose={onClose}
      style={[styles.panel, { top: under.bottom + spacing.sm, left: right - width, width }]}
    >
      <PosText weight="bold">{title}</PosText>
      <PosText variant="caption" tone="muted">{`${body} ${SAFE[audience]}`}</PosText>
      {outcomeText && (
        <PosText variant="caption" tone="danger">
          {outcomeText}
        </PosText>
      )}
      <View style={styles.buttons}>
        <PosButton label={later} variant="outlined" color="neutral" onPress={onClose} />
        <PosButton
          label={confirm}
          disabledReason={chip.holdReason}
          onPress={async () => {
            if (await updates.confirmChip()) onClose();
          }}
        />
      </View>
    </Popover>
  );
}

const styles = StyleSheet.create({
  panel: { gap: spacing.sm, padding: spacing.md },
  buttons: { flexDirection: 'row', justifyContent: 'flex-end', gap: spacing.sm, marginTop: spacing.sm },
});
