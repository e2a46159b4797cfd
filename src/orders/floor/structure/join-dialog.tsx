import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { PosTextInput } from '../../../ui/kit/controls/pos-text-input';
import { Tile } from '../../../ui/kit/controls/tile';
import { useMovedRowsShield } from '../../../ui/kit/double-tap-shield';
import { Field } from '../../../ui/kit/forms/field';
import { Row } from '../../../ui/kit/layout/row';
import { PosDialog } from '../../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../../ui/kit/text/pos-text';
import { spacing } from '../../../ui/kit/theme';

interface NamedTable {
  id: string;
  name: string;
}

export interface JoinDialogProps {
  visible: boolean;
  table: NamedTable | null;
  candidates: readonly NamedTable[];
  /** Why the table can't be joined any more. */
  offReason: string | null;
  onDismiss: () => void;
  /** Gets the table's own id first. */
  onConfirm: (tableIds: string[], name: string) => void;
}

interface Choice {
  /** In the order in which they were picked. */
  picked: readonly string[];
  /** Null until somebody types a name. */
  typedName: string | null;
}

const AT_FIRST: Choice = { picked: [], typedName: null };

/** With which tables, and what is the joined one called? */
export function JoinDialog({ visible, table, candidates, offReason, onDismiss, onConfirm }: JoinDialogProps) {
  const [choice, setChoice] = useState(AT_FIRST);
  const [wasVisible, setWasVisible] = useState(visible);
  if (visible !== wasVisible) {
    setWasVisible(visible);
    if (visible) setChoice(AT_FIRST);
  }
  const shieldOf = useMovedRowsShield(candidates.map(({ id }) => id));
  // Somebody may have sat down at one of them meanwhile.
  const picked = choice.picked.filter((id) => candidates.some((candidate) => candidate.id === id));
  const name = choice.typedName ?? joinedName(table, candidates, picked);

  return (
    <PosDialog
      visible={visible}
      title={`Unisci ${table?.name ?? ''} con…`}
      onDismiss={onDismiss}
      cancel={<PosButton label="Annulla" variant="outlined" color="neutral" onPress={onDismiss} />}
      actions={
        <PosButton
          label="Unisci"
          disabledReason={offReason ?? whyNot(picked, name)}
          onPress={() => table && onConfirm([table.id, ...picked], name.trim())}
        />
      }
    >
      <Row wrap>
        {candidates.map((candidate) => (
          <Tile
            key={candidate.id}
            selected={picked.includes(candidate.id)}
            tone={picked.includes(candidate.id) ? 'primary' : 'neutral'}
            onPress={() => setChoice((before) => ({ ...before, picked: toggled(before.picked, candidate.id) }))}
            style={[styles.table, shieldOf(candidate.id)]}
          >
            <PosText weight="medium" style={styles.name}>
              {candidate.name}
            </PosText>
          </Tile>
        ))}
      </Row>
      <Field label={NAME_LABEL} tone="muted" style={styles.field}>
        <PosTextInput
          accessibilityLabel={NAME_LABEL}
          value={name}
          onChangeText={(typedName) => setChoice((before) => ({ ...before, typedName }))}
        />
      </Field>
    </PosDialog>
  );
}

const NAME_LABEL = 'Nome del tavolo unito';

const toggled = (ids: readonly string[], id: string) =>
  ids.includes(id) ? ids.filter((other) => other !== id) : [...ids, id];

/** "T1+T2+T3", in the order of the room. */
const joinedName = (table: NamedTable | null, candidates: readonly NamedTable[], picked: readonly string[]) =>
  [table, ...candidates.filter(({ id }) => picked.includes(id))].map((each) => each?.name ?? '').join('+');

function whyNot(picked: readonly string[], name: string): string | null {
  if (picked.length === 0) return 'Scegli almeno un altro tavolo.';
  return name.trim() === '' ? 'Il tavolo unito vuole un nome.' : null;
}

const styles = StyleSheet.create({
  // Four to a row, but for a long name.
  table: { minWidth: '22%' },
  name: { textAlign: 'center' },
  field: { marginTop: spacing.md },
});
