import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { DeviceMode } from '../../../store/settings/session-choice';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { PosIconButton } from '../../../ui/kit/controls/pos-icon-button';
import { PosPressable } from '../../../ui/kit/controls/pos-pressable';
import { MIN_TARGET_DP } from '../../../ui/kit/sizes';
import { Panel } from '../../../ui/kit/surfaces/panel';
import { PosDialog } from '../../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../../ui/kit/text/pos-text';
import { floatShadow, spacing } from '../../../ui/kit/theme';

interface ModeWording {
  option: string;
  title: string;
  text: string;
  confirm: string;
}

const WORDINGS: Record<DeviceMode, ModeWording> = {
  handheld: {
    option: 'Usa come palmare…',
    title: 'Usare questo dispositivo come palmare?',
    text: 'Non sarà più una cassa: non incassa, non emette scontrini e non stampa. Gli ordini vanno alla cassa scelta qui sotto.',
    confirm: 'Usa come palmare',
  },
  till: {
    option: 'Usa come cassa…',
    title: 'Usare questo dispositivo come cassa?',
    text: 'Tornerà una cassa: incassa, emette scontrini e stampa. Scegli poi quale cassa è.',
    confirm: 'Usa come cassa',
  },
};

interface DeviceModeSwitchProps {
  handheld: boolean;
  /** The till that the device would serve as a handheld. */
  motherName: string | null;
  onSwitch: (mode: DeviceMode) => void;
}

/** Makes a handheld of a till, and a till of a handheld. */
export function DeviceModeSwitch({ handheld, motherName, onSwitch }: DeviceModeSwitchProps) {
  const [open, setOpen] = useState(false);
  const [asked, setAsked] = useState<DeviceMode | null>(null);
  const other = handheld ? 'till' : 'handheld';
  const wording = WORDINGS[asked ?? other];
  const close = () => setAsked(null);
  return (
    <>
      {open && (
        <PosPressable
          accessibilityRole="button"
          accessibilityLabel="Chiudi le opzioni"
          pressedVeil={false}
          onPress={() => setOpen(false)}
          style={StyleSheet.absoluteFill}
        />
      )}
      <View style={styles.corner}>
        <PosIconButton icon="ellipsis-vertical" label="Altre opzioni" onPress={() => setOpen(!open)} />
        {open && (
          <Panel padded={false} style={styles.menu}>
            <PosPressable
              accessibilityRole="button"
              onPress={() => {
                setOpen(false);
                setAsked(other);
              }}
              style={styles.option}
            >
              <PosText>{WORDINGS[other].option}</PosText>
            </PosPressable>
          </Panel>
        )}
      </View>
      <PosDialog
        visible={asked !== null}
        title={wording.title}
        text={wording.text}
        onDismiss={close}
        actions={
          <PosButton
            label={wording.confirm}
            onPress={() => {
              close();
              if (asked) onSwitch(asked);
            }}
          />
        }
        cancel={<PosButton label="Annulla" variant="outlined" color="neutral" onPress={close} />}
      >
        {asked === 'handheld' && (
          <View style={styles.mother}>
            <PosText tone="muted">Palmare di</PosText>
            <PosText weight="medium">{motherName ?? 'Nessuna cassa'}</PosText>
          </View>
        )}
      </PosDialog>
    </>
  );
}

const styles = StyleSheet.create({
  corner: { position: 'absolute', top: spacing.lg, right: spacing.md, alignItems: 'flex-end' },
  menu: { ...floatShadow.panel },
  option: { minHeight: MIN_TARGET_DP, paddingHorizontal: spacing.md, justifyContent: 'center' },
  mother: { flexDirection: 'row', justifyContent: 'space-between', gap: spacing.md },
});
