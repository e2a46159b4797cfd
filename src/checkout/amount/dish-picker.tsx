import { memo, useCallback } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import { formatCents } from '../../domain/money/cents';
import { stepPickedQuantity, type PayableDish } from '../../domain/payments/checkout/item-picks';
import { currentLineId } from '../../sync/cloud-ids/line-renames';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { useMovedRowsShield } from '../../ui/kit/double-tap-shield';
import { Stack } from '../../ui/kit/layout/stack';
import { useIsPhone } from '../../ui/kit/screen-class';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, shape, spacing, stroke } from '../../ui/kit/theme';
import { useDrawnRows } from '../../ui/kit/use-drawn-rows';
import type { Bill } from '../dialog/bill';
import { Notice } from '../document/notice';
import type { AmountStepProps } from './amount-step';

/** The dishes that the guest pays for, piece by piece. */
export function DishPicker({ view: { bill, values }, onEdit }: AmountStepProps) {
  const dishes = useDrawnRows(bill.dishes);
  const shieldOf = useMovedRowsShield(bill.dishes.map(({ dish }) => dish.id));
  const step = useCallback(
    (id: string, by: 1 | -1, available: number) =>
      onEdit(({ items }) => ({ items: stepPickedQuantity(items, currentLineId(id), by, available) })),
    [onEdit],
  );
  return (
    <Stack>
      <PosText variant="caption">Che cosa sta pagando</PosText>
      <Notice text={discountNotice(bill)} />
      {bill.dishes.length === 0 && (
        <PosText tone="muted">Su questo ordine non c’è nessuna riga che si possa pagare da sola.</PosText>
      )}
      {dishes.map(({ dish, available }) => {
        const { id, name, unitPriceCents } = dish;
        const picked = values.items.find(({ orderItemId }) => orderItemId === id)?.quantity ?? 0;
        const row = { id, name, options: optionNames(dish), unitPriceCents, available, picked, step };
        return <DishRow key={id} {...row} moved={shieldOf(id)} />;
      })}
    </Stack>
  );
}

/** Dishes keep their price: whoever comes last finds the whole discount in what is left. */
const discountNotice = ({ discountCents }: Bill): string | null =>
  discountCents > 0
    ? `I piatti si pagano a prezzo pieno: lo sconto di ${formatCents(discountCents)} va a chi paga per ultimo, con «Tutto». Per dividerlo usa «Parti uguali» o «Cifra».`
    : null;

/** Two pizzas are told from each other by what is on them. The one that the dish is sold by stands in its name. */
const optionNames = ({ options, soldBy }: PayableDish['dish']): string =>
  options
    .filter((option) => option !== soldBy)
    .map(({ name }) => name)
    .join(', ');

interface DishRowProps extends Pick<PayableDish['dish'], 'id' | 'name' | 'unitPriceCents'> {
  options: string;
  available: number;
  picked: number;
  /** Keeps taps off a dish that has just come under the finger by itself. */
  moved: ViewStyle | undefined;
  step(id: string, by: 1 | -1, available: number): void;
}

const DishRow = memo(function DishRow({
  id,
  name,
  options,
  unitPriceCents,
  available,
  picked,
  moved,
  step,
}: DishRowProps) {
  const look = { variant: 'outlined', color: 'neutral' } as const;
  const each = available > 1 ? ' l’una' : '';
  // Beside its buttons, a phone has room for half a name.
  const isPhone = useIsPhone();
  return (
    <View style={[styles.dish, picked > 0 && styles.picked, moved]}>
      <View style={styles.texts}>
        <PosText numberOfLines={isPhone ? 2 : 1}>{name}</PosText>
        <PosText variant="caption" tone="muted">
          {`${formatCents(unitPriceCents)}${each} · nell’ordine ${available}`}
        </PosText>
        {options !== '' && (
          <PosText variant="caption" tone="muted">
            {options}
          </PosText>
        )}
      </View>
      {picked > 0 && (
        <>
          <PosButton
            icon={picked === 1 ? 'trash-2' : 'minus'}
            label={picked === 1 ? `Togli ${name}` : `Una «${name}» in meno`}
            onPress={() => step(id, -1, available)}
            {...look}
          />
          <PosText weight="bold" style={styles.count}>
            {picked}
          </PosText>
        </>
      )}
      <PosButton
        icon="plus"
        label={`Aggiungi ${name}`}
        disabledReason={
          picked < available ? null : `Di «${name}» ne restano ${available} da pagare, e sono già tutte scelte.`
        }
        onPress={() => step(id, 1, available)}
        {...look}
      />
    </View>
  );
});

const styles = StyleSheet.create({
  dish: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    padding: spacing.sm,
    borderWidth: stroke.thin,
    borderColor: colors.border,
    borderRadius: shape.tile,
  },
  picked: { borderColor: colors.primary, backgroundColor: colors.primaryWash },
  texts: { flex: 1 },
  count: { minWidth: 20, textAlign: 'center', fontVariant: ['tabular-nums'] },
});
