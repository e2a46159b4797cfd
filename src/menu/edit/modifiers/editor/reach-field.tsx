import { StyleSheet, View } from 'react-native';
import { PosIconButton } from '../../../../ui/kit/controls/pos-icon-button';
import { Field } from '../../../../ui/kit/forms/field';
import { Row } from '../../../../ui/kit/layout/row';
import { MIN_TARGET_DP } from '../../../../ui/kit/sizes';
import { PosText } from '../../../../ui/kit/text/pos-text';
import { colors, shape, spacing, stroke } from '../../../../ui/kit/theme';
import { AddTile } from '../../mode/add-tile';
import { attachLabel, type ReachNames } from '../draft/group-summary';
import { attachKey } from '../draft/modifier-group-draft';
import type { FieldProps } from './field-props';

interface ReachFieldProps extends FieldProps {
  online: boolean;
  names: ReachNames;
  onAdd(): void;
}

const capitalized = (text: string) => text.charAt(0).toUpperCase() + text.slice(1);

/** Where the group is offered, and where it isn't after all. */
export function ReachField({ draft, online, change, names, onAdd }: ReachFieldProps) {
  return (
    <Field label="DOVE VALE" tone="muted">
      <Row wrap>
        {draft.attaches.map((attach) => {
          const { scope, targetId } = attach;
          const name = names[scope](targetId);
          return (
            <Chip
              key={attachKey(attach)}
              text={scope === 'product' ? name : capitalized(attachLabel(scope, name))}
              canGo={online}
              onRemove={() =>
                change((before) => ({ ...before, attaches: before.attaches.filter((other) => other !== attach) }))
              }
            />
          );
        })}
        {draft.exclusions.map((productId) => (
          <Chip
            key={`not ${productId}`}
            text={`Tranne ${names.product(productId)}`}
            isExclusion
            canGo={online}
            onRemove={() =>
              change((before) => ({ ...before, exclusions: before.exclusions.filter((id) => id !== productId) }))
            }
          />
        ))}
        <AddTile label="Aggiungi dove vale" text="Piatto, categoria o menu" onPress={onAdd} />
      </Row>
    </Field>
  );
}

interface ChipProps {
  text: string;
  isExclusion?: boolean;
  canGo: boolean;
  onRemove(): void;
}

const Chip = ({ text, isExclusion = false, canGo, onRemove }: ChipProps) => (
  <View style={[styles.chip, isExclusion && styles.exclusion]}>
    <PosText style={styles.text}>{text}</PosText>
    {canGo && <PosIconButton icon="x" label={`Togli ${text}`} onPress={onRemove} />}
  </View>
);

const styles = StyleSheet.create({
  chip: {
    minHeight: MIN_TARGET_DP,
    maxWidth: '100%',
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: spacing.sm,
    borderWidth: stroke.thin,
    borderColor: colors.border,
    borderRadius: shape.tile,
    backgroundColor: colors.surfaceSoft,
  },
  exclusion: { borderStyle: 'dashed', borderColor: colors.danger, backgroundColor: colors.surface },
  text: { flexShrink: 1 },
});
