import { StyleSheet, View } from 'react-native';
import { ICON_GLYPHS, type IconName } from '../../../../src/ui/kit/text/icon-glyphs';
import { PosIcon, type PosIconSize, type PosIconTone } from '../../../../src/ui/kit/text/pos-icon';
import {
  PosText,
  type PosTextTone,
  type PosTextVariant,
  type PosTextWeight,
} from '../../../../src/ui/kit/text/pos-text';
import { Group } from './group';

const VARIANTS: PosTextVariant[] = ['display', 'title', 'body', 'caption'];
const WEIGHTS: PosTextWeight[] = ['regular', 'medium', 'bold'];
const TONES: PosTextTone[] = ['default', 'muted', 'primary', 'danger', 'info', 'success', 'warning', 'disabled'];
const ON_INK: PosTextTone[] = ['onAccent', 'inkMuted', 'onInkSoft', 'onInkMuted'];
const ICON_TONES: PosIconTone[] = [
  'default',
  'muted',
  'primary',
  'danger',
  'success',
  'warning',
  'info',
  'syncOk',
  'syncQueued',
  'syncOffline',
  'menuText',
  'menuActive',
  'alertText',
  'warningDeep',
  'disabled',
];
const SIZES: PosIconSize[] = ['caption', 'body', 'title', 'display', 'hero'];

export function Texts() {
  return (
    <>
      {VARIANTS.map((variant) => (
        <Group key={variant} title={variant}>
          {WEIGHTS.map((weight) => (
            <PosText key={weight} variant={variant} weight={weight}>
              Àncora più gnocchi € 1.234,56
            </PosText>
          ))}
        </Group>
      ))}
      <Group title="Toni">
        {TONES.map((tone) => (
          <PosText key={tone} tone={tone}>
            {tone}
          </PosText>
        ))}
      </Group>
      <Group title="Toni su fondo scuro" dark>
        {ON_INK.map((tone) => (
          <PosText key={tone} tone={tone}>
            {tone}
          </PosText>
        ))}
        <PosIcon name="bell" tone="onAccent" />
        <PosIcon name="bell" tone="onInkSoft" />
        <PosIcon name="bell" tone="inkMuted" />
      </Group>
      <Group title="Icone: toni e misure">
        {ICON_TONES.map((tone) => (
          <PosIcon key={tone} name="bell" tone={tone} size="title" />
        ))}
        {SIZES.map((size) => (
          <PosIcon key={size} name="utensils" size={size} />
        ))}
      </Group>
      <Group title="Tutte le icone">
        {(Object.keys(ICON_GLYPHS) as IconName[]).map((name) => (
          <View key={name} style={styles.icon}>
            <PosIcon name={name} size="title" />
            <PosText variant="caption" tone="muted" numberOfLines={1}>
              {name}
            </PosText>
          </View>
        ))}
      </Group>
    </>
  );
}

const styles = StyleSheet.create({ icon: { width: 100, alignItems: 'center' } });
