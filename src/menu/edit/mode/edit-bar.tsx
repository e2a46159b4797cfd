import { StyleSheet, View } from 'react-native';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { useIsLow } from '../../../ui/kit/screen-class';
import { PosIcon } from '../../../ui/kit/text/pos-icon';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors, spacing, stroke } from '../../../ui/kit/theme';
import { SegmentedTabs } from '../../../ui/pages/segmented-tabs';
import type { MenuEditState } from './menu-edit-session';

const TABS = [
  { id: 'products', label: 'Prodotti' },
  { id: 'modifiers', label: 'Modificatori' },
] as const;

interface EditBarProps {
  section: MenuEditState['section'];
  /** A phone has no room for it. */
  hasHint: boolean;
  onSection(section: MenuEditState['section']): void;
  onEnd(): void;
}

export const EditBar = ({ section, hasHint, onSection, onEnd }: EditBarProps) => (
  <View style={styles.bar}>
    {!useIsLow() && (
      <View style={styles.heading}>
        <PosIcon name="pencil" tone="primary" />
        <View style={styles.texts}>
          <PosText weight="bold" numberOfLines={1}>
            Modifica menu
          </PosText>
          {hasHint && (
            <PosText variant="caption" tone="muted" numberOfLines={3}>
              Tocca per modificare · tieni premuto ⋮⋮ e trascina per spostare
            </PosText>
          )}
        </View>
      </View>
    )}
    <View style={styles.controls}>
      <SegmentedTabs
        tabs={TABS}
        value={section}
        onChange={(id) => onSection(id === 'modifiers' ? 'modifiers' : 'products')}
      />
      <PosButton label="Fine modifica" leadingIcon="check" onPress={onEnd} />
    </View>
  </View>
);

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    gap: spacing.sm,
    padding: spacing.sm,
    borderBottomWidth: stroke.thin,
    borderColor: colors.hairline,
    backgroundColor: colors.primaryWash,
  },
  heading: { flexGrow: 1, flexBasis: 200, flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  texts: { flex: 1 },
  controls: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: spacing.sm,
    flexGrow: 1,
    flexShrink: 1,
  },
});
