import { amountTextAfterKey } from '../../checkout/amount/amount-text';
import { PosDigitPad } from '../../ui/kit/controls/pos-digit-pad';
import { PosTextInput } from '../../ui/kit/controls/pos-text-input';
import { Field } from '../../ui/kit/forms/field';
import { useIsPhone } from '../../ui/kit/screen-class';

export interface PriceFieldProps {
  autoFocus: boolean;
  value: string;
  onEdit(edit: (before: string) => string): void;
}

export const PriceField = ({ autoFocus, value, onEdit }: PriceFieldProps) => (
  <Field label="Prezzo (€)">
    <PosTextInput
      accessibilityLabel="Prezzo (€)"
      placeholder="0,00"
      autoFocus={autoFocus}
      // The pad takes the soft keyboard's place.
      inputMode="none"
      value={value}
      onChangeText={(text) => onEdit(() => text)}
    />
  </Field>
);

export const PricePad = ({ onEdit }: Pick<PriceFieldProps, 'onEdit'>) => (
  <PosDigitPad compact={useIsPhone()} onKey={(key) => onEdit((before) => amountTextAfterKey(before, key))} />
);
