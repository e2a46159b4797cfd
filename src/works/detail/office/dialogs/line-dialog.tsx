/*
 * Two dialogs for the lines of a work: one adds a line chosen from the catalog, the other changes
 * or removes an existing one. Each checks the typed quantity through line-change first, and only a
 * valid line reaches the server, through an object from lineWrites that lives as long as the
 * dialog. Both share QuantityField, which gives way to a text for hourly lines.
 */
import { useState, type ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import type { RemoteLine } from '../../../../api/operations/works/works';
import { lineQuantityLabel, quantityText } from '../../../../domain/works/quantities';
import { PosButton } from '../../../../ui/kit/controls/pos-button';
import { PosTextInput } from '../../../../ui/kit/controls/pos-text-input';
import { Stack } from '../../../../ui/kit/layout/stack';
import { PosDialog } from '../../../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../../../ui/kit/text/pos-text';
import { useTill } from '../../../../ui/navigation/till';
import { useWorkCatalog } from '../../../data/online/use-works';
import { Field } from '../../../planning/form/field';
import { problemOf } from '../../../planning/form/problem-of';
import { useWriter } from '../../../planning/form/use-writer';
import { CatalogList } from './catalog-list';
import { lineInPlaceOf, lineToAdd } from './line-change';
import { lineWrites } from './line-writes';
import { useShown, type ShownDialogProps } from './use-shown';

interface AddLineDialogProps extends ShownDialogProps {
  canSeePrices: boolean;
}

/** Puts a service or a product on a work. */
export function AddLineDialog({ mutations, workId, lines, canSeePrices, ...on }: AddLineDialogProps) {
  const { onDone, onStale, onClose } = on;
  // Made once and kept, since it remembers the adds that got no answer and the lines that were
  // there at the opening. Made anew on each render, it would forget the first and could take a
  // line added here for one that it found.
  const [writes] = useState(() => lineWrites(mutations, workId, lines));
  const { state } = useWorkCatalog(useTill().locationId, true);
  const { busy, error, run } = useWriter();
  const [productId, choose] = useState<string | null>(null);
  const [quantity, setQuantity] = useState('1');
  const [problem, setProblem] = useState<string | null>(null);
  // Undefined until the catalog is ready and something is chosen; lineToAdd turns that into the
  // request to choose an article.
  const item = state.status === 'ready' ? state.data.items.find((one) => one.productId === productId) : undefined;

  async function add(): Promise<void> {
    const change = lineToAdd(item, quantity);
    setProblem(change.ok ? null : change.problem);
    // The check for a missing line satisfies the shared type: lineToAdd gives a line whenever it
    // answers ok.
    if (!change.ok || !change.line) return;
    const { line } = change;
    // A failed add can still have changed the work: the answer may have been lost, or an earlier
    // line taken back before the failure. So onStale is called then, not onDone.
    if ((await run(() => writes.add(line))).ok) onDone();
    else onStale();
  }

  return (
    <PosDialog
      visible
      title="Aggiungi riga"
      scrollable={false}
      onDismiss={onClose}
      problem={problemOf(problem, error)}
      cancel={<PosButton label="Annulla" variant="outlined" color="neutral" onPress={onClose} />}
      actions={<PosButton label="Aggiungi" disabledReason={busy ? SAVING : null} onPress={() => void add()} />}
    >
      <Stack gap="md" style={styles.fields}>
        <CatalogList state={state} canSeePrices={canSeePrices} chosenId={productId} onChoose={choose} />
        <QuantityField isHourly={item?.hourly ?? false} value={quantity} onChange={setQuantity} />
      </Stack>
    </PosDialog>
  );
}

const SAVING = 'Sto salvando…';

/** Changes how much of a service or a product a work has, or takes it away. */
export function EditLineDialog({ line: opened, onClose, ...given }: ShownDialogProps & { line: RemoteLine }) {
  const { mutations, workId, lines } = given;
  // Kept for the life of the dialog for the same reason as in AddLineDialog: a second try must
  // know what the first one may have left behind.
  const [writes] = useState(() => lineWrites(mutations, workId, lines));
  const shown = useShown({ ...given, shown: opened, labelOf: lineQuantityLabel });
  const { part: line, saving, setWrong, write } = shown;
  // Read from the line once, so a newer line from useShown doesn't overwrite what is being typed.
  const [quantity, setQuantity] = useState(() => quantityText(line.quantity));

  function save(): void {
    const change = lineInPlaceOf(line, quantity);
    setWrong(change.ok ? null : change.problem);
    if (!change.ok) return;
    const { line: next } = change;
    // The quantity is the same or is counted from hours, so the dialog closes without a write.
    if (!next) return onClose();
    // The new line is added before the old one goes, so a failure in between leaves both and never
    // neither. If the old line then can't be removed, replace answers with a text that says so
    // instead of throwing.
    void write(() => writes.replace(line, next));
  }

  return (
    <PosDialog
      visible
      title={line.name}
      onBack={onClose}
      onDismiss={onClose}
      problem={shown.problem}
      cancel={
        <PosButton
          label="Rimuovi"
          variant="outlined"
          color="neutral"
          disabledReason={saving}
          onPress={() => void write(() => mutations.removeWorkProduct(line.id))}
        />
      }
      actions={<PosButton label="Salva" disabledReason={saving} onPress={save} />}
    >
      <QuantityField isHourly={line.hourly} value={quantity} onChange={setQuantity} />
    </PosDialog>
  );
}

interface QuantityFieldProps {
  isHourly: boolean;
  value: string;
  onChange: (text: string) => void;
}

/**
 * The dialogs keep the typed text in their own state, so it survives a switch to an hourly service
 * and back.
 */
function QuantityField({ isHourly, value, onChange }: QuantityFieldProps): ReactNode {
  if (isHourly) {
    return <PosText tone="muted">Le ore di questa riga sono quelle registrate con «Registra lavoro».</PosText>;
  }
  return (
    <Field label="Quantità">
      <PosTextInput accessibilityLabel="Quantità" keyboardType="decimal-pad" value={value} onChangeText={onChange} />
    </Field>
  );
}

/**
 * Views in React Native don't shrink by default. The dialog doesn't scroll here, so the fields
 * must be able to give way when the list is tall.
 */
const styles = StyleSheet.create({ fields: { flexShrink: 1 } });
