import { StyleSheet } from 'react-native';
import { PosDigitPad } from '../../../../src/ui/kit/controls/pos-digit-pad';
import { Tile, type TileProps, type TileTone } from '../../../../src/ui/kit/controls/tile';
import { PosText } from '../../../../src/ui/kit/text/pos-text';
import { Group } from './group';

const TONES: TileTone[] = ['neutral', 'primary', 'danger', 'success', 'info'];
const nothing = () => {};

function Sample({ name, ...tile }: TileProps & { name: string }) {
  return (
    <Tile onPress={nothing} {...tile}>
      <PosText style={styles.name}>{name}</PosText>
    </Tile>
  );
}

export function Tiles() {
  return (
    <>
      {(['outlined', 'soft'] as const).map((variant) => (
        <Group key={variant} title={variant}>
          {TONES.map((tone) => (
            <Sample key={tone} name={tone} variant={variant} tone={tone} />
          ))}
          <Sample name="scelto" variant={variant} selected />
          <Sample name="spento" variant={variant} tone="danger" disabledReason="questo ordine è a zero" />
          <Sample name="spento e scelto" variant={variant} selected disabledReason="niente da incassare" />
          <Sample name="spento e muto" variant={variant} reasonHidden disabledReason="niente da incassare" />
          <Sample name="pillola" variant={variant} shape="pill" />
        </Group>
      ))}
      <Group title="Parola lunga in poco posto">
        <Sample name="Precipitevolissimevolmente" style={styles.narrow} />
        <Sample name="Contanti" disabledReason="questo ordine è già stato incassato per intero" style={styles.narrow} />
      </Group>
      <Group title="Tastierino">
        <PosDigitPad onKey={nothing} style={styles.pad} />
        <PosDigitPad onKey={nothing} compact style={styles.pad} />
      </Group>
    </>
  );
}

const styles = StyleSheet.create({ name: { textAlign: 'center' }, narrow: { width: 140 }, pad: { width: 300 } });
