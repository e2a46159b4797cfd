import { StyleSheet, View } from 'react-native';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { Tile } from '../../ui/kit/controls/tile';
import { Row } from '../../ui/kit/layout/row';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, radius, spacing } from '../../ui/kit/theme';
import type { ReservationPlace } from './reservation-place';
import type { ReservationRow } from './reservation-row';

interface ReservationTileProps {
  row: ReservationRow;
  place: ReservationPlace;
  clock: string;
  expanded: boolean;
  busy: boolean;
  writeBlockedReason: string | null;
  onPress: () => void;
  onArrive: () => void;
  onChooseTable: () => void;
  onMore: () => void;
}

/** One party, and what can be done for it once it is tapped. */
export function ReservationTile({
  row,
  place,
  clock,
  expanded,
  busy,
  writeBlockedReason,
  ...on
}: ReservationTileProps) {
  const { guestName, partySize, status } = row;
  return (
    <View style={styles.party}>
      <Tile selected={expanded} onPress={on.onPress} style={styles.tile}>
        <View style={[styles.mark, MARKS[place.mark]]} />
        <PosText weight="bold">{clock}</PosText>
        <View style={styles.guest}>
          <PosText weight="medium" numberOfLines={1}>
            {guestName}
          </PosText>
          <PosText variant="caption" tone={place.mark === 'missing' ? 'danger' : 'muted'} numberOfLines={1}>
            {`${partySize} pers. · ${place.text}`}
          </PosText>
        </View>
      </Tile>
      {expanded && status !== 'seated' && (
        <Row wrap>
          <PosButton
            label={place.tableId === null ? 'Arrivato' : `Arrivato · apri ${place.tableName}`}
            disabledReason={writeBlockedReason ?? place.arrivalBlock}
            onPress={on.onArrive}
            style={styles.arrival}
          />
          <PosButton
            label="Tavolo"
            variant="outlined"
            color="neutral"
            disabledReason={writeBlockedReason}
            onPress={on.onChooseTable}
            style={styles.action}
          />
          <PosButton
            label="Altre azioni"
            leadingIcon="ellipsis"
            variant="outlined"
            color="neutral"
            disabledReason={writeBlockedReason}
            onPress={on.onMore}
            style={styles.action}
          />
        </Row>
      )}
      {expanded && busy && (
        <PosText variant="caption" tone="muted" accessibilityLiveRegion="polite">
          Un momento…
        </PosText>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  party: { gap: spacing.sm, paddingBottom: spacing.sm },
  tile: { flexDirection: 'row', justifyContent: 'flex-start', gap: spacing.md },
  mark: { alignSelf: 'stretch', width: spacing.xs, borderRadius: radius.full },
  guest: { flex: 1 },
  arrival: { flexGrow: 2 },
  action: { flexGrow: 1 },
  seated: { backgroundColor: colors.success },
  assigned: { backgroundColor: colors.settled },
  missing: { backgroundColor: colors.warningStrong },
});

const MARKS = { seated: styles.seated, assigned: styles.assigned, missing: styles.missing };
