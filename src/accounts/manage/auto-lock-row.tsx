import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { PosPressable } from '../../ui/kit/controls/pos-pressable';
import { Stack } from '../../ui/kit/layout/stack';
import { ACCOUNT_MENU_ROW_DP } from '../../ui/kit/sizes';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { PosIcon } from '../../ui/kit/text/pos-icon';
import { PosText } from '../../ui/kit/text/pos-text';
import { shape } from '../../ui/kit/theme';
import { setAutoLockMinutes, useTillAccounts } from '../session/linked-accounts/till-accounts';

const OFF = { minutes: null, label: 'Spento' };
const CHOICES = [OFF, ...[5, 15, 30].map((minutes) => ({ minutes, label: `Dopo ${minutes} minuti` }))];

/** When the till locks by itself. */
export function AutoLockRow() {
  const { autoLockMinutes } = useTillAccounts();
  const [isOpen, setIsOpen] = useState(false);
  const current = CHOICES.find(({ minutes }) => minutes === autoLockMinutes) ?? OFF;
  const close = () => setIsOpen(false);
  return (
    <>
      <PosPressable
        accessibilityRole="button"
        accessibilityLabel={`Blocco automatico: ${current.label}`}
        onPress={() => setIsOpen(true)}
        style={styles.row}
      >
        <PosIcon name="timer" tone="muted" size="title" />
        <PosText numberOfLines={1} style={styles.label}>
          Blocco automatico
        </PosText>
        <PosText variant="caption" tone="muted" numberOfLines={1}>
          {current.label}
        </PosText>
      </PosPressable>
      <PosDialog
        visible={isOpen}
        title="Blocco automatico"
        text="La cassa va a «Chi sei?» dopo questo tempo senza tocchi."
        onDismiss={close}
        cancel={<PosButton label="Chiudi" variant="outlined" color="neutral" onPress={close} />}
      >
        <Stack>
          {CHOICES.map((choice) => (
            <PosButton
              key={choice.label}
              label={choice.label}
              {...(choice === current ? CURRENT : OTHER)}
              onPress={() => {
                setAutoLockMinutes(choice.minutes);
                close();
              }}
            />
          ))}
        </Stack>
      </PosDialog>
    </>
  );
}

const CURRENT = { variant: 'filled', color: 'secondary' } as const;
const OTHER = { variant: 'outlined', color: 'neutral' } as const;

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: ACCOUNT_MENU_ROW_DP,
    paddingHorizontal: 12,
    borderRadius: shape.tile,
  },
  label: { flex: 1 },
});
