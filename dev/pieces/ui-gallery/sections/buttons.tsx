import { StyleSheet } from 'react-native';
import type { ButtonColor, ButtonVariant } from '../../../../src/ui/kit/controls/button-look';
import { PosButton } from '../../../../src/ui/kit/controls/pos-button';
import { PosIconButton } from '../../../../src/ui/kit/controls/pos-icon-button';
import { Group } from './group';

const VARIANTS: ButtonVariant[] = ['filled', 'outlined', 'soft', 'text', 'onDark'];
const COLORS: ButtonColor[] = ['primary', 'secondary', 'error', 'warning', 'success', 'neutral'];
const LONG = 'Precipitevolissimevolmente';
const nothing = () => {};

export function Buttons() {
  return (
    <>
      {VARIANTS.map((variant) => (
        <Group key={variant} title={variant} dark={variant === 'onDark'}>
          {COLORS.map((color) => (
            <PosButton key={color} label={color} variant={variant} color={color} onPress={nothing} />
          ))}
          <PosButton label="Spento" variant={variant} disabledReason="batti un importo." />
        </Group>
      ))}
      <Group title="Contenuti e forme">
        <PosButton label="Con icona" leadingIcon="lock" onPress={nothing} />
        <PosButton label="Solo icona" icon="printer" onPress={nothing} />
        <PosButton label="Impilato" icon="printer" stacked variant="outlined" onPress={nothing} />
        <PosButton label="Pillola" shape="pill" color="secondary" onPress={nothing} />
        <PosButton label="Spento e muto" reasonHidden disabledReason="sto salvando…" />
        <PosButton label="Spento senza motivo" disabledReason="" />
      </Group>
      <Group title="Parola lunga in poco posto">
        <PosButton label={LONG} onPress={nothing} style={styles.narrow} />
        <PosButton label={LONG} leadingIcon="receipt" variant="outlined" onPress={nothing} style={styles.narrow} />
        <PosButton label={LONG} icon="receipt" stacked variant="soft" onPress={nothing} style={styles.narrow} />
        <PosButton label="Alto" onPress={nothing} style={styles.tall} />
      </Group>
      <Group title="Solo icona, rotondi">
        <PosIconButton label="Chiudi" icon="x" onPress={nothing} />
        <PosIconButton label="Indietro" icon="chevron-left" tone="default" onPress={nothing} />
        <PosIconButton label="Elimina" icon="trash-2" tone="danger" onPress={nothing} />
      </Group>
    </>
  );
}

const styles = StyleSheet.create({ narrow: { width: 140 }, tall: { height: 96 } });
