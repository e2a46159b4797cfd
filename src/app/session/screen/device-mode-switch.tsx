import { useRef, useState } from 'react';
import { StyleSheet, useWindowDimensions, View, type ViewInstance } from 'react-native';
import type { DeviceMode } from '../../../store/settings/session-choice';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { PosIconButton } from '../../../ui/kit/controls/pos-icon-button';
import { PosPressable } from '../../../ui/kit/controls/pos-pressable';
import { MIN_TARGET_DP } from '../../../ui/kit/sizes';
import { Popover } from '../../../ui/kit/surfaces/popover';
import { PosDialog } from '../../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../../ui/kit/text/pos-text';
import { spacing } from '../../../ui/kit/theme';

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
  const [asked, setAsked] = useState<DeviceMode | null>(null);
  const other = handheld ? 'till' : 'handheld';
  const wording = WORDINGS[asked ?? other];
  const close = () => setAsked(null);
  return (
    <>
      <OptionsButton option={WORDINGS[other].option} onChoose={() => setAsked(other)} />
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

function OptionsButton({ option, onChoose }: { option: string; onChoose: () => void }) {
  const button = useRef<ViewInstance>(null);
  const { width } = useWindowDimensions();
  /** Where the menu hangs while it is open. */
  const [place, setPlace] = useState<{ top: number; right: number } | null>(null);
  const open = () =>
    button.current?.measureInWindow((left, top, ownWidth, height) =>
      setPlace({ top: top + height, right: width - left - ownWidth }),
    );
  const close = () => setPlace(null);
  return (
    <View ref={button} collapsable={false}>
      <PosIconButton icon="ellipsis-vertical" label="Altre opzioni" onPress={open} />
      <Popover
        visible={place !== null}
        label="Altre opzioni"
        closeLabel="Chiudi le opzioni"
        onClose={close}
        style={[styles.menu, place]}
      >
        <PosPressable
          accessibilityRole="button"
          onPress={() => {
            close();
            onChoose();
          }}
          style={styles.option}
        >
          <PosText>{option}</PosText>
        </PosPressable>
      </Popover>
    </View>
  );
}

const styles = StyleSheet.create({
  menu: { overflow: 'hidden' },
  option: { minHeight: MIN_TARGET_DP, paddingHorizontal: spacing.md, justifyContent: 'center' },
  mother: { flexDirection: 'row', justifyContent: 'space-between', gap: spacing.md },
});
