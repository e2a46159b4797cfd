import { StyleSheet, View } from 'react-native';
import type { RemoteSegment, RemoteWork } from '../../../../../api/operations/works/works';
import { PosButton } from '../../../../../ui/kit/controls/pos-button';
import { PosPressable } from '../../../../../ui/kit/controls/pos-pressable';
import { Row } from '../../../../../ui/kit/layout/row';
import { MIN_TARGET_DP } from '../../../../../ui/kit/sizes';
import { PosText } from '../../../../../ui/kit/text/pos-text';
import { colors, spacing, stroke } from '../../../../../ui/kit/theme';
import { SectionCard, type OnSectionLayout } from '../../section-kit/section-card';
import { durationLabel, hourRows, timeStamp, type HourRow } from './history-texts';
import { NoteComposer } from './note-composer';

interface CronologiaSectionProps {
  work: RemoteWork;
  /** The staff by id. */
  names: ReadonlyMap<string, string>;
  timeZone: string;
  now: Date;
  canRecord: boolean;
  canEditHours: boolean;
  canNote: boolean;
  busy: boolean;
  /** The page knows of a note that is being written. */
  isWriting: boolean;
  onWriting: (isWriting: boolean) => void;
  /** Whether the note holds anything yet. */
  onTyped: (isTyped: boolean) => void;
  onRecord: () => void;
  onEditHours: (segment: RemoteSegment) => void;
  onAddNote: (text: string) => Promise<boolean>;
  onLayout: OnSectionLayout;
}

/** What has happened to a work so far. */
export function CronologiaSection({
  work,
  names,
  timeZone,
  now,
  canRecord,
  canEditHours,
  canNote,
  busy,
  isWriting,
  onWriting,
  onTyped,
  onRecord,
  onEditHours,
  onAddNote,
  onLayout,
}: CronologiaSectionProps) {
  const isTask = work.kind === 'TASK';
  const seconds = work.totalSeconds ?? 0;
  const stamped = (instant: string) => timeStamp(instant, timeZone);
  return (
    <SectionCard title="Cronologia" onLayout={onLayout}>
      <Event text={isTask ? 'Mansione creata' : 'Intervento creato'} caption={stamped(work.createdAt)} />
      {hourRows(work, names, now, timeZone).map((row) => (
        <Hours key={row.segment.id} row={row} onPress={canEditHours ? () => onEditHours(row.segment) : undefined} />
      ))}
      {work.notes.map(({ id, body, createdAt, authorName }) => (
        <Event key={id} text={body} caption={[stamped(createdAt), authorName].filter(Boolean).join(' · ')} />
      ))}
      {work.doneAt && <Event text={isTask ? 'Mansione fatta' : 'Intervento fatto'} caption={stamped(work.doneAt)} />}
      {(!isTask || seconds > 0) && (
        <PosText variant="caption" tone="muted">
          Totale lavorato: {durationLabel(seconds)}
        </PosText>
      )}
      {isWriting ? (
        <NoteComposer busy={busy} onTyped={onTyped} onAdd={onAddNote} onClose={() => onWriting(false)} />
      ) : (
        (canRecord || canNote) && (
          <Row>
            {canRecord && <AddButton label="Ore" onPress={onRecord} />}
            {canNote && <AddButton label="Nota" onPress={() => onWriting(true)} />}
          </Row>
        )
      )}
    </SectionCard>
  );
}

const AddButton = (button: { label: string; onPress: () => void }) => (
  <PosButton {...button} leadingIcon="plus" variant="outlined" color="neutral" style={styles.button} />
);

const Event = ({ text, caption }: { text: string; caption: string }) => (
  <View style={styles.event}>
    <PosText>{text}</PosText>
    <PosText variant="caption" tone="muted">
      {caption}
    </PosText>
  </View>
);

function Hours({ row: { day, range, duration, who, service }, onPress }: { row: HourRow; onPress?: () => void }) {
  return (
    <PosPressable
      accessibilityRole="button"
      accessibilityLabel={`Ore: ${[day, range, duration, who, service].filter(Boolean).join(', ')}`}
      disabled={!onPress}
      onPress={onPress}
      style={styles.hours}
    >
      <View style={styles.period}>
        <PosText>Ore · {day}</PosText>
        <PosText variant="caption" tone="muted">
          {[range, who, service].filter(Boolean).join(' · ')}
        </PosText>
      </View>
      <PosText weight="medium">{duration}</PosText>
    </PosPressable>
  );
}

const styles = StyleSheet.create({
  event: { paddingBottom: spacing.sm, borderBottomWidth: stroke.thin, borderBottomColor: colors.hairline },
  hours: { flexDirection: 'row', alignItems: 'center', gap: spacing.md, minHeight: MIN_TARGET_DP },
  period: { flex: 1 },
  button: { flex: 1 },
});
