import { Fragment, type ReactElement, type ReactNode } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { PosButton } from '../../kit/controls/pos-button';
import { usePushedShield, useUnreadShield } from '../../kit/double-tap-shield';
import { useIsPhone } from '../../kit/screen-class';
import { LIST_FILTER_BAR_DP } from '../../kit/sizes';
import { Screen } from '../../kit/surfaces/screen';
import type { IconName } from '../../kit/text/icon-glyphs';
import { colors, spacing, stroke } from '../../kit/theme';
import { SearchField } from '../search-field';
import { SegmentedTabs, type Tab } from '../segmented-tabs';
import { StateBlock } from '../state-block';
import { ListFoot, type ListFootProps } from './list-foot';
import { RowList, type RowListProps } from './row-list';

interface ListAction {
  label: string;
  onPress: () => void;
  disabledReason?: string | null;
}

interface ListSearch {
  value: string;
  onChange: (text: string) => void;
  placeholder: string;
}

export interface ListScreenProps<Item> extends Omit<RowListProps<Item>, 'foot' | 'question'>, ListFootProps {
  /** Shown together with `tab` and `onTab`. */
  tabs?: readonly Tab[];
  tab?: string;
  onTab?: (id: string) => void;
  search?: ListSearch;
  /** What adds to the list. */
  action?: ListAction;
  /** More controls beside the search. */
  toolbar?: ReactNode;
  filtersBelow?: ReactNode;
  notice?: ReactNode;
  state?: 'ready' | 'loading' | 'error';
  error?: { title?: string; text?: string };
  onRetry?: () => void;
  /** For a list that can be empty. */
  empty?: { icon: IconName; title: string; text?: string };
}

/** A page that is browsed: filters above, rows below. */
export function ListScreen<Item>({
  tabs,
  tab,
  onTab,
  search,
  action,
  toolbar,
  filtersBelow,
  notice,
  ...list
}: ListScreenProps<Item>) {
  const isPhone = useIsPhone();
  const pushed = usePushedShield();
  const arrived = useUnreadShield(list.state ?? 'ready');
  const add = action && <PosButton leadingIcon="plus" {...action} style={styles.grow} />;
  const choice = tabs?.length && tab !== undefined && onTab ? { tabs, value: tab, onChange: onTab } : undefined;
  const tabBar = choice && <SegmentedTabs key="tabs" {...choice} fill={isPhone} />;
  const field = search && (
    <SearchField value={search.value} onChangeText={search.onChange} placeholder={search.placeholder} />
  );
  const searchBar = (
    <View key="search" style={!isPhone && (field ? styles.search : styles.grow)}>
      {field}
    </View>
  );
  // In one tree, or a tablet that is turned would close the dialog of a control.
  const controls = <Fragment key="toolbar">{toolbar}</Fragment>;
  return (
    <Screen belowBar>
      {(choice || field || toolbar || (action && !isPhone)) && (
        <View style={isPhone ? styles.phoneFilters : styles.filters}>
          {isPhone ? [field && searchBar, tabBar, controls] : [tabBar, searchBar, controls]}
          {action && !isPhone && <PosButton leadingIcon="plus" {...action} />}
        </View>
      )}
      {filtersBelow}
      {notice}
      <View {...pushed} style={[styles.body, pushed.style, arrived]}>
        <ListBody {...list} question={`${tab} ${search?.value}`} emptyAction={isPhone ? undefined : add} />
      </View>
      {isPhone && add && <View style={styles.phoneAction}>{add}</View>}
    </Screen>
  );
}

type ListBodyProps<Item> = Omit<
  ListScreenProps<Item>,
  'tabs' | 'tab' | 'onTab' | 'search' | 'action' | 'toolbar' | 'filtersBelow' | 'notice'
> & { question: string; emptyAction?: ReactElement };

function ListBody<Item>({
  state = 'ready',
  error,
  onRetry,
  empty,
  emptyAction,
  summary,
  more,
  footNote,
  ...rows
}: ListBodyProps<Item>) {
  if (state === 'loading') {
    return <ActivityIndicator accessibilityLabel="Carico…" size="large" color={colors.primary} style={styles.grow} />;
  }
  if (state === 'error') {
    return (
      <StateBlock
        icon="cloud-off"
        tone="danger"
        title={error?.title ?? 'Non riesco a caricare l’elenco'}
        text={error?.text ?? 'Controlla la connessione e riprova. I dati già sulla cassa non si perdono.'}
        onRetry={onRetry}
      />
    );
  }
  if (rows.data.length === 0 && empty) return <StateBlock {...empty}>{emptyAction}</StateBlock>;
  const hasFoot = summary || more || footNote;
  return <RowList {...rows} foot={hasFoot ? <ListFoot {...{ summary, more, footNote }} /> : undefined} />;
}

const styles = StyleSheet.create({
  phoneFilters: { gap: spacing.sm, padding: spacing.md, paddingBottom: spacing.sm },
  filters: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    minHeight: LIST_FILTER_BAR_DP,
    paddingHorizontal: spacing.md,
    borderBottomWidth: stroke.thin,
    borderBottomColor: colors.hairline,
  },
  search: { flex: 1, minWidth: 200 },
  grow: { flexGrow: 1 },
  body: { flex: 1 },
  phoneAction: {
    padding: spacing.md,
    borderTopWidth: stroke.thin,
    borderTopColor: colors.hairline,
  },
});
