import { useLayoutEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { centsDigitsToAmountText } from '../../domain/register/keypad';
import { tileLabel } from '../../menu/tiles/product-cell';
import type { CatalogVatRate } from '../../store/catalogue/records';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { PosTextInput } from '../../ui/kit/controls/pos-text-input';
import { Field } from '../../ui/kit/forms/field';
import { useIsLow } from '../../ui/kit/screen-class';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../ui/kit/text/pos-text';
import { spacing } from '../../ui/kit/theme';
import { PriceField, PricePad } from './price-field';
import { asksName, readTillItem, type TillItem, type TillItemTarget, type TypedItem } from './till-item';
import { VatRateChoice } from './vat-rate-choice';

export interface TillItemDialogProps {
  target: TillItemTarget;
  vatRates: readonly CatalogVatRate[];
  /** Why nothing can be added to the order. */
  writeReason?: string;
  /** Somebody is typing; whoever takes the window away asks first whether all of it is kept. */
  onTyping(isKept: () => boolean): () => void;
  /** Answers why it wasn't added; null when there is nothing to say. */
  onAdd(item: TillItem): Promise<string | null>;
  onDismiss(): void;
}

/** Asks for what the catalogue doesn't know about a sale. It exists only while it is open. */
export function TillItemDialog({ target, vatRates, writeReason, onTyping, onAdd, onDismiss }: TillItemDialogProps) {
  const { product, pick, line } = target;
  useLayoutEffect(() => onTyping(() => false), [onTyping]);
  const [typed, setTyped] = useState<TypedItem>({
    description: '',
    price: line.unitPriceCents === null ? '' : centsDigitsToAmountText(String(line.unitPriceCents)),
    vatRateBasisPoints: null,
  });
  const [error, setError] = useState<string | null>(null);
  const read = readTillItem(target, typed);
  const editPrice = (edit: (before: string) => string) =>
    setTyped((before) => ({ ...before, price: edit(before.price) }));
  // On a phone on its side nobody would see what the pad under the price writes.
  const isBeside = useIsLow() && pick.kind === 'askPrice';
  const add = async () => {
    if (!read.ok) return;
    setError(null);
    setError(await onAdd(read.item));
  };
  return (
    <PosDialog
      visible
      title={tileLabel(product)}
      size={isBeside ? 'wide' : 'default'}
      problem={error}
      onDismiss={onDismiss}
      cancel={<PosButton label="Annulla" variant="outlined" color="neutral" onPress={onDismiss} />}
      actions={
        <PosButton
          label="Aggiungi"
          disabledReason={writeReason ?? (read.ok ? null : read.reason)}
          onPress={() => void add()}
        />
      }
    >
      <View style={isBeside && styles.columns}>
        <View style={[styles.fields, isBeside && [styles.column, styles.tight]]}>
          {asksName(pick) && (
            <Field label="Descrizione">
              <PosTextInput
                autoFocus
                accessibilityLabel="Descrizione"
                placeholder="Che cosa hai venduto"
                value={typed.description}
                onChangeText={(description) => setTyped((before) => ({ ...before, description }))}
              />
            </Field>
          )}
          {pick.kind === 'askPrice' && (
            <>
              <PriceField autoFocus={!pick.asksName} value={typed.price} onEdit={editPrice} />
              {!isBeside && <PricePad onEdit={editPrice} />}
              <VatRateChoice
                rates={vatRates}
                chosen={typed.vatRateBasisPoints ?? pick.vatRateBasisPoints}
                onChoose={(vatRateBasisPoints) => setTyped((before) => ({ ...before, vatRateBasisPoints }))}
              />
            </>
          )}
          <PosText variant="caption" tone="muted">
            {line.quantity > 1
              ? `La riga si aggiunge con quantità ${line.quantity}.`
              : 'La riga si aggiunge una volta sola: la quantità si cambia dopo, col × del tastierino.'}
          </PosText>
        </View>
        {isBeside && (
          <View style={styles.column}>
            <PricePad onEdit={editPrice} />
          </View>
        )}
      </View>
    </PosDialog>
  );
}

const styles = StyleSheet.create({
  columns: { flexDirection: 'row', gap: spacing.md },
  column: { flex: 1 },
  fields: { gap: spacing.md },
  tight: { gap: spacing.sm },
});
