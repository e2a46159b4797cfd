import { useEffect } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { PosPressable } from '../../../ui/kit/controls/pos-pressable';
import { PosIcon } from '../../../ui/kit/text/pos-icon';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors, shape, spacing, stroke } from '../../../ui/kit/theme';
import { useTill } from '../../../ui/navigation/till';
import type { ModifierGroupTarget } from '../access/edit-target';
import { modifierGroupSummary } from './draft/group-summary';
import {
  draftOfServerGroup,
  emptyGroupDraft,
  nextSortOrder,
  type ModifierGroupDraft,
} from './draft/modifier-group-draft';
import {
  loadModifierSource,
  reachNamesOf,
  setModifierNotice,
  useModifierNotice,
  useModifierSource,
  type ModifierSource,
} from './source/modifier-source';

interface ModifiersTabProps {
  online: boolean;
  /** The group that is open in the editor. */
  selectedGroupId?: string | null;
  onSelect(target: ModifierGroupTarget): void;
}

/** The modifier groups of the location, to open one or make a new one. */
export function ModifiersTab({ online, selectedGroupId = null, onSelect }: ModifiersTabProps) {
  const { locationId } = useTill();
  const { status, data } = useModifierSource(locationId);
  useEffect(() => {
    if (online) void loadModifierSource(locationId);
  }, [locationId, online]);

  if (!online) return <Line text="Serve la rete per vedere e cambiare i modificatori." />;
  if (data) {
    const edit = (draft: ModifierGroupDraft) => onSelect({ kind: 'modifier-group', draft });
    return <GroupList {...{ data, selectedGroupId }} isOld={status === 'error'} onEdit={edit} />;
  }
  if (status !== 'error') return <Line text="Carico i modificatori…" />;
  return (
    <View style={styles.unread}>
      <PosText tone="danger">Non riesco a leggere i modificatori.</PosText>
      <PosButton
        label="Riprova"
        variant="outlined"
        color="neutral"
        onPress={() => void loadModifierSource(locationId)}
      />
    </View>
  );
}

const Line = ({ text }: { text: string }) => (
  <PosText tone="muted" style={styles.line}>
    {text}
  </PosText>
);

interface GroupListProps {
  data: ModifierSource;
  /** The last reading has failed. */
  isOld: boolean;
  selectedGroupId: string | null;
  onEdit(draft: ModifierGroupDraft): void;
}

function GroupList({ data, isOld, selectedGroupId, onEdit }: GroupListProps) {
  const notice = useModifierNotice();
  const { groups } = data;
  const names = reachNamesOf(data);
  return (
    <ScrollView contentContainerStyle={styles.column}>
      {notice !== null && (
        <PosPressable
          accessibilityRole="button"
          accessibilityLabel="Chiudi avviso"
          onPress={() => setModifierNotice(null)}
          style={styles.notice}
        >
          <PosText tone="danger">{notice}</PosText>
        </PosPressable>
      )}
      {isOld && (
        <PosText variant="caption" tone="danger">
          L’ultimo aggiornamento non è riuscito: l’elenco può essere vecchio.
        </PosText>
      )}
      {groups.length === 0 ? (
        <PosText tone="muted">Nessun gruppo di modificatori in questa sede.</PosText>
      ) : (
        <View style={styles.list}>
          {groups.map((group, index) => {
            const draft = draftOfServerGroup(group);
            const selected = group.id === selectedGroupId;
            return (
              <PosPressable
                key={group.id}
                accessibilityRole="button"
                accessibilityState={{ selected }}
                onPress={() => onEdit(draft)}
                style={[styles.row, index > 0 && styles.notFirst, selected && styles.selected]}
              >
                <View style={styles.texts}>
                  <PosText weight="bold" numberOfLines={1}>
                    {group.name}
                  </PosText>
                  <PosText variant="caption" tone="muted" numberOfLines={2}>
                    {modifierGroupSummary(draft, names)}
                  </PosText>
                </View>
                <PosIcon name="chevron-right" tone="muted" />
              </PosPressable>
            );
          })}
        </View>
      )}
      <PosButton
        label="Nuovo gruppo"
        leadingIcon="plus"
        variant="outlined"
        color="neutral"
        onPress={() => onEdit(emptyGroupDraft(nextSortOrder(groups.map(({ sortOrder }) => sortOrder))))}
      />
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  line: { padding: spacing.md },
  unread: { alignItems: 'flex-start', gap: spacing.sm, padding: spacing.md },
  column: { gap: spacing.md, padding: spacing.sm },
  notice: { padding: spacing.md, borderRadius: shape.tile, backgroundColor: colors.dangerSoft },
  list: { overflow: 'hidden', borderWidth: stroke.thin, borderColor: colors.border, borderRadius: shape.card },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    paddingHorizontal: spacing.md,
    paddingVertical: spacing.sm,
  },
  notFirst: { borderTopWidth: stroke.thin, borderTopColor: colors.hairline },
  selected: { backgroundColor: colors.primarySoft },
  texts: { flex: 1 },
});
