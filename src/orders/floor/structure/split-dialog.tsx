import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { proposeSplitNames, SPLIT_PART_COUNTS, splitNamesToSubmit } from '../../../domain/floor/split-names';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { PosTextInput } from '../../../ui/kit/controls/pos-text-input';
import { Tile } from '../../../ui/kit/controls/tile';
import { Row } from '../../../ui/kit/layout/row';
import { Stack } from '../../../ui/kit/layout/stack';
import { PosDialog } from '../../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../../ui/kit/text/pos-text';

export interface SplitDialogProps {
  visible: boolean;
  tableName: string;
  /** Why the table can't be split any more. */
  offReason: string | null;
  onDismiss: () => void;
  onConfirm: (names: string[]) => void;
}

interface Choice {
  count: number;
  renaming: boolean;
  /** What was typed, by the place of the part. */
  typed: Readonly<Partial<Record<number, string>>>;
}

const AT_FIRST: Choice = { count: SPLIT_PART_COUNTS[0], renaming: false, typed: {} };

/** Into how many parts, and what are they called? */
export function SplitDialog({ visible, tableName, offReason, onDismiss, onConfirm }: SplitDialogProps) {
  const [choice, setChoice] = useState(AT_FIRST);
  const [wasVisible, setWasVisible] = useState(visible);
  if (visible !== wasVisible) {
    setWasVisible(visible);
    if (visible) setChoice(AT_FIRST);
  }
  const { count, renaming, typed } = choice;
  const change = (changes: Partial<Choice>) => setChoice((before) => ({ ...before, ...changes }));
  const names = proposeSplitNames(tableName, count).map((name, part) => typed[part] ?? name);
  const toSubmit = splitNamesToSubmit(names);

  return (
    <PosDialog
      visible={visible}
      title={`Dividi ${tableName}`}
      onDismiss={onDismiss}
      cancel={<PosButton label="Annulla" variant="outlined" color="neutral" onPress={onDismiss} />}
      actions={
        <PosButton
          label={`Dividi in ${count}`}
          disabledReason={offReason ?? (toSubmit === null ? 'Ogni parte vuole un nome suo.' : null)}
          onPress={() => toSubmit && onConfirm(toSubmit)}
        />
      }
    >
      <Stack>
        <PosText>In quante parti?</PosText>
        <Row>
          {SPLIT_PART_COUNTS.map((parts) => (
            <Tile key={parts} selected={parts === count} onPress={() => change({ count: parts })} style={styles.count}>
              <PosText weight="medium">{parts}</PosText>
            </Tile>
          ))}
        </Row>
        {renaming ? (
          names.map((name, part) => (
            <PosTextInput
              // The names change while they are typed; the places stay.
              key={part}
              accessibilityLabel={`Parte ${part + 1}`}
              value={name}
              onChangeText={(text) => change({ typed: { ...typed, [part]: text } })}
            />
          ))
        ) : (
          <Row center>
            <PosText style={styles.names}>
              {'Si chiameranno '}
              <PosText weight="medium">{names.join(', ')}</PosText>
            </PosText>
            <PosButton label="Rinomina" variant="text" onPress={() => change({ renaming: true })} />
          </Row>
        )}
      </Stack>
    </PosDialog>
  );
}

const styles = StyleSheet.create({
  count: { flex: 1 },
  names: { flex: 1 },
});
