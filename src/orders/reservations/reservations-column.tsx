import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { SectionList, StyleSheet, View } from 'react-native';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { useMovedRowsShield } from '../../ui/kit/double-tap-shield';
import { Stack } from '../../ui/kit/layout/stack';
import { useIsLow } from '../../ui/kit/screen-class';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../ui/kit/text/pos-text';
import { spacing } from '../../ui/kit/theme';
import { TablePickerDialog } from '../table-picker-dialog';
import { placeOf, type Room } from './reservation-place';
import type { ReservationRow } from './reservation-row';
import { ReservationTile } from './reservation-tile';
import { clockOf } from './reservation-times';
import { groupByService } from './service-groups';
import { useProposals } from './use-proposals';
import type { ReservationActions } from './use-reservation-actions';
import type { TodaysReservations } from './use-todays-reservations';

export interface ReservationsColumnProps {
  reservations: TodaysReservations;
  room: Room;
  actions: ReservationActions;
  /** Why this operator may only look. */
  writeBlockedReason: string | null;
}

/** Today's guests, service by service. */
export function ReservationsColumn(props: ReservationsColumnProps) {
  const { rows, status, online } = props.reservations;
  if (!online) {
    return (
      <Notice
        title="Serve la connessione: le prenotazioni si gestiscono online"
        text="Non si perde niente: tornata la rete, l'elenco si aggiorna da solo."
      />
    );
  }
  if (rows.length === 0 && status === 'loading') return <Notice text="Carico le prenotazioni…" />;
  if (rows.length === 0 && status === 'failed') {
    return <Notice title="Prenotazioni non disponibili" text="Non riesco a leggerle adesso. Riprova fra poco." />;
  }
  return <Guests {...props} />;
}

const Notice = ({ title, text }: { title?: string; text: string }) => (
  <Stack gap="xs">
    {title !== undefined && <PosText weight="medium">{title}</PosText>}
    <PosText tone="muted">{text}</PosText>
  </Stack>
);

function Guests({ reservations, room, actions, writeBlockedReason }: ReservationsColumnProps) {
  const { rows, online } = reservations;
  const [expandedId, setExpandedId] = useState<string | null>(null);
  const [seekingTable, setSeekingTable] = useState<ReservationRow | null>(null);
  const [moreAbout, setMoreAbout] = useState<ReservationRow | null>(null);
  const proposals = useProposals(rows, online);
  const sections = groupByService(rows).map(({ heading, reservations: data }) => ({
    heading,
    data: data.map((row) => ({ row, place: placeOf(row, proposals.get(row.id), room) })),
  }));
  // Guests who are led to another table than a moment ago have moved, too.
  const keyOf = ({ row, place }: (typeof sections)[number]['data'][number]) => `${row.id} ${place.tableId}`;
  const shieldOf = useMovedRowsShield(sections.flatMap(({ data }) => data.map(keyOf)));

  const list = useExpandedInSight(
    sections.map(({ data }) => data.map(({ row }) => row.id)),
    expandedId,
  );

  const collapseWhenDone = async (done: Promise<boolean>) => {
    if (await done) setExpandedId(null);
  };
  const giveUp = (status: 'no_show' | 'cancelled') => {
    setMoreAbout(null);
    if (moreAbout) void collapseWhenDone(actions.giveUp(moreAbout, status));
  };

  return (
    <View style={styles.column}>
      <SectionList
        ref={list}
        sections={sections}
        keyExtractor={({ row }) => row.id}
        stickySectionHeadersEnabled={false}
        renderSectionHeader={({ section }) => (
          <PosText variant="caption" tone="muted" style={styles.heading}>
            {section.heading}
          </PosText>
        )}
        renderItem={({ item }) => {
          const { row, place } = item;
          return (
            <View style={shieldOf(keyOf(item))}>
              <ReservationTile
                row={row}
                place={place}
                clock={clockOf(row.startsAt)}
                expanded={row.id === expandedId}
                busy={actions.busy}
                writeBlockedReason={writeBlockedReason}
                onPress={() => setExpandedId(row.id === expandedId ? null : row.id)}
                onArrive={() => place.tableId && void collapseWhenDone(actions.arrive(row, place.tableId))}
                onChooseTable={() => setSeekingTable(row)}
                onMore={() => setMoreAbout(row)}
              />
            </View>
          );
        }}
        ListEmptyComponent={
          <PosText variant="caption" tone="muted">
            Nessuna prenotazione oggi.
          </PosText>
        }
      />
      {actions.failure !== null && (
        <PosText accessibilityRole="alert" tone="danger">
          {actions.failure}
        </PosText>
      )}
      <TablePickerDialog
        visible={seekingTable !== null}
        title={`Tavolo per ${seekingTable?.guestName ?? ''}`}
        onCancel={() => setSeekingTable(null)}
        onSelect={(tableId) => {
          setSeekingTable(null);
          if (seekingTable) void actions.assign(seekingTable, tableId);
        }}
      />
      <PosDialog
        visible={moreAbout !== null}
        title={moreAbout ? `${clockOf(moreAbout.startsAt)} · ${moreAbout.guestName}` : ''}
        text={
          '"Non è venuto" libera il tavolo. "Disdici" toglie la prenotazione e avvisa il cliente per email, se l\'ha lasciata.'
        }
        onDismiss={() => setMoreAbout(null)}
        actions={
          <>
            <PosButton label="Non è venuto" variant="outlined" onPress={() => giveUp('no_show')} />
            <PosButton label="Disdici la prenotazione" color="error" onPress={() => giveUp('cancelled')} />
          </>
        }
        cancel={<PosButton label="Indietro" variant="outlined" color="neutral" onPress={() => setMoreAbout(null)} />}
      />
    </View>
  );
}

/** On a phone on its side, what can be done about a guest would open below the edge. */
function useExpandedInSight(ids: readonly (readonly string[])[], expandedId: string | null) {
  const list = useRef<SectionList>(null);
  const isLow = useIsLow();
  const show = useEffectEvent((id: string) => {
    const sectionIndex = ids.findIndex((section) => section.includes(id));
    // The heading of a section is its first row.
    const itemIndex = 1 + (ids[sectionIndex]?.indexOf(id) ?? -1);
    if (itemIndex > 0) list.current?.scrollToLocation({ sectionIndex, itemIndex });
  });
  useEffect(() => {
    if (isLow && expandedId !== null) show(expandedId);
  }, [isLow, expandedId]);
  return list;
}

const styles = StyleSheet.create({
  column: { flex: 1, gap: spacing.sm },
  heading: { paddingBottom: spacing.sm },
});
