import { useState } from 'react';
import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import type { RemoteLine } from '../../../../api/operations/works/works';
import { quantityText } from '../../../../domain/works/quantities';
import { PosButton } from '../../../../ui/kit/controls/pos-button';
import { PosTextInput } from '../../../../ui/kit/controls/pos-text-input';
import { Stack } from '../../../../ui/kit/layout/stack';
import { PosDialog } from '../../../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../../../ui/kit/text/pos-text';
import { useTill } from '../../../../ui/navigation/till';
import type { WorkMutations } from '../../../data/online/work-mutations';
import { useWorkCatalog } from '../../../data/online/use-works';
import { Field } from '../../../planning/form/field';
import { problemOf } from '../../../planning/form/problem-of';
import { useWriter } from '../../../planning/form/use-writer';
import { asShown } from './as-shown';
import { CatalogList } from './catalog-list';
import { lineInPlaceOf, lineToAdd } from './line-change';

interface LineDialogProps {
  mutations: WorkMutations;
  workId: string;
  /** With what is still to be done by hand; also called when the dialog was closed before the answer came. */
  onDone: (notice?: string) => void;
  onClose: () => void;
}

interface AddLineDialogProps extends LineDialogProps {
  canSeePrices: boolean;
}

/** Puts a service or a product on a work. */
export function AddLineDialog({ mutations, workId, canSeePrices, onDone, onClose }: AddLineDialogProps) {
  const { state } = useWorkCatalog(useTill().locationId, true);
  const { busy, error, run } = useWriter();
  const [productId, choose] = useState<string | null>(null);
  const [quantity, setQuantity] = useState('1');
  const [problem, setProblem] = useState<string | null>(null);
  const item = state.status === 'ready' ? state.data.items.find((one) => one.productId === productId) : undefined;

  async function add(): Promise<void> {
    const change = lineToAdd(item, quantity);
    setProblem(change.ok ? null : change.problem);
    if (!change.ok || !change.line) return;
    const input = { workId, ...change.line };
    if ((await run(() => mutations.addWorkProduct(input))).ok) onDone();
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
const OLD_LINE_STAYS = 'La nuova quantità è salvata, ma la riga vecchia non si è tolta: toglila a mano.';

/** Changes how much of a service or a product a work has, or takes it away. */
export function EditLineDialog({ mutations, workId, line, onDone, onClose }: LineDialogProps & { line: RemoteLine }) {
  const { busy, error, run } = useWriter();
  const [quantity, setQuantity] = useState(() => quantityText(line.quantity));
  const [problem, setProblem] = useState<string | null>(null);

  async function save(): Promise<void> {
    const change = lineInPlaceOf(line, quantity);
    setProblem(change.ok ? null : change.problem);
    if (!change.ok) return;
    if (!change.line) return onClose();
    const input = { workId, ...change.line };
    await write(async () => {
      await mutations.addWorkProduct(input);
      return mutations.removeWorkProduct(line.id).catch(() => OLD_LINE_STAYS);
    });
  }

  /** A line that somebody else has replaced meanwhile would be billed twice. */
  async function write(change: () => Promise<unknown>): Promise<void> {
    const result = await run(() => asShown(mutations, workId, line, change));
    if (result.ok) onDone(result.value);
  }

  const saving = busy ? SAVING : null;
  return (
    <PosDialog
      visible
      title={line.name}
      onBack={onClose}
      onDismiss={onClose}
      problem={problemOf(problem, error)}
      cancel={
        <PosButton
          label="Rimuovi"
          variant="outlined"
          color="neutral"
          disabledReason={saving}
          onPress={() => void write(() => mutations.removeWorkProduct(line.id))}
        />
      }
      actions={<PosButton label="Salva" disabledReason={saving} onPress={() => void save()} />}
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

const styles = StyleSheet.create({ fields: { flexShrink: 1 } });
