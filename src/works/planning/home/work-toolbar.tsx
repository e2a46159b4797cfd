import { startTransition, useState, type ReactNode } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useIsLow, useIsPhone } from '../../../ui/kit/screen-class';
import { colors, spacing, stroke } from '../../../ui/kit/theme';
import { SearchField } from '../../../ui/pages/search-field';
import { SegmentedTabs } from '../../../ui/pages/segmented-tabs';
import { DAY_CHOICES, KIND_LABELS, statusChoiceLabel } from './choices';
import { FILTER_DIALOGS, type ChosenFilter, type FilteredPlace } from './filter-dialog';
import { FilterPill } from './filter-pill';
import type { WorkViewFilter } from './view-filter';

export type HomeTab = 'today' | 'calendar' | 'list';

const TABS: readonly { id: HomeTab; label: string }[] = [
  { id: 'today', label: 'Oggi' },
  { id: 'calendar', label: 'Calendario' },
  { id: 'list', label: 'Elenco' },
];

interface WorkToolbarProps extends FilteredPlace {
  tab: HomeTab;
  onTab: (tab: HomeTab) => void;
  /** With the search as it is typed. */
  filter: WorkViewFilter;
  onFilter: (change: Partial<WorkViewFilter>) => void;
  kindChoosable: boolean;
  /** Makes something new, where the page below has no room for it. */
  create?: ReactNode;
}

export function WorkToolbar({ tab, onTab, filter, onFilter, kindChoosable, create, ...place }: WorkToolbarProps) {
  const isPhone = useIsPhone();
  const isLow = useIsLow();
  const slides = isPhone || isLow;
  const [open, setOpen] = useState<ChosenFilter | null>(null);
  const close = () => setOpen(null);
  const Dialog = open && FILTER_DIALOGS[open];
  const pill = (field: ChosenFilter, label: string) => (
    <FilterPill label={label} active={filter[field] !== 'all'} onPress={() => setOpen(field)} />
  );
  const controls = (
    <>
      <View style={slides ? styles.phoneSearch : styles.search}>
        <WorkSearch search={filter.search} onSearch={(search) => onFilter({ search })} />
      </View>
      {pill('choice', `Stato: ${statusChoiceLabel(filter.choice)}`)}
      {kindChoosable && pill('kind', `Tipo: ${KIND_LABELS[filter.kind]}`)}
      {tab === 'list' && pill('day', filter.day === 'all' ? 'Giorno' : `Giorno: ${DAY_CHOICES[filter.day]}`)}
    </>
  );
  return (
    <View style={[styles.toolbar, isLow && styles.low]}>
      <SegmentedTabs tabs={TABS} value={tab} onChange={(id) => onTab(id as HomeTab)} fill={isPhone} />
      {tab !== 'today' &&
        (slides ? (
          <ScrollView
            horizontal
            showsHorizontalScrollIndicator={false}
            keyboardShouldPersistTaps="handled"
            style={isLow ? styles.beside : styles.scroller}
            contentContainerStyle={styles.row}
          >
            {controls}
          </ScrollView>
        ) : (
          <View style={[styles.row, styles.wideRow]}>{controls}</View>
        ))}
      {create && <View style={styles.create}>{create}</View>}
      {Dialog && (
        <Dialog
          {...place}
          filter={filter}
          onClose={close}
          onPick={(choice) => {
            onFilter(choice);
            close();
          }}
        />
      )}
    </View>
  );
}

/** A letter shows at once, whatever else has to be drawn for it. */
function WorkSearch({ search, onSearch }: { search: string; onSearch: (search: string) => void }) {
  const [text, setText] = useState(search);
  return (
    <SearchField
      placeholder="Cerca"
      value={text}
      onChangeText={(typed) => {
        setText(typed);
        startTransition(() => onSearch(typed));
      }}
    />
  );
}

const styles = StyleSheet.create({
  toolbar: {
    gap: spacing.sm,
    paddingHorizontal: spacing.md,
    paddingVertical: spacing.sm,
    borderBottomWidth: stroke.thin,
    borderBottomColor: colors.hairline,
  },
  low: { flexDirection: 'row', alignItems: 'center' },
  scroller: { flexGrow: 0 },
  beside: { flex: 1 },
  create: { marginLeft: 'auto' },
  row: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  wideRow: { alignSelf: 'stretch' },
  search: { flex: 1 },
  phoneSearch: { width: 176 },
});
