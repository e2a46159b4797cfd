import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { executeGraphql, graphqlExecutor } from '../../api/execute-graphql';
import { PosCouponsDocument, type ServerCoupon } from '../../api/operations/payments/loyalty';
import { formatCents } from '../../domain/money/cents';
import { log } from '../../platform/log';
import { readBusinessId } from '../../store/settings/session-identity';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { PosTextInput } from '../../ui/kit/controls/pos-text-input';
import { Field } from '../../ui/kit/forms/field';
import { Row } from '../../ui/kit/layout/row';
import { Stack } from '../../ui/kit/layout/stack';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../ui/kit/text/pos-text';
import { useTill } from '../../ui/navigation/till';
import { useIsShown } from '../../ui/use-is-shown';
import { useOneAtATime } from '../../ui/use-one-at-a-time';
import { applyCoupon, type DiscountedOrder } from './cloud-discounts';
import { couponCode, couponPreview } from './coupon-preview';
import { loyaltyErrorText } from './loyalty-error-text';

export interface CouponDialogProps extends Pick<DiscountedOrder, 'onChanged'> {
  orderId: string;
  totalCents: number;
  /** Why no coupon can be used now. */
  offReason: string | null;
  onDismiss(): void;
}

/** Takes a coupon off the bill. It exists only while it is open. */
export function CouponDialog({ orderId, totalCents, offReason, onChanged, onDismiss }: CouponDialogProps) {
  const { db, locationId } = useTill();
  const [typed, type] = useState('');
  const [errorText, setErrorText] = useState<string | null>(null);
  const [isBusy, run] = useOneAtATime();
  const isShown = useIsShown();
  const code = couponCode(typed);
  const coupon = useCoupon(offReason === null ? readBusinessId(db) : null, code);

  const apply = () =>
    run(async () => {
      if (offReason !== null || code === '') return;
      setErrorText(null);
      try {
        await applyCoupon({ db, executor: graphqlExecutor, onChanged }, { locationId, orderId, code });
        // The operator may have something else open by now.
        if (isShown.current) onDismiss();
      } catch (error) {
        setErrorText(loyaltyErrorText(error));
      }
    });
  return (
    <PosDialog
      visible
      title="Coupon"
      problem={errorText}
      onDismiss={onDismiss}
      cancel={<PosButton label="Annulla" variant="outlined" color="neutral" onPress={onDismiss} />}
      actions={
        <PosButton
          label="Applica"
          disabledReason={
            offReason ?? (code === '' ? 'Scrivi il codice del coupon.' : isBusy ? 'Sto applicando il coupon…' : null)
          }
          onPress={() => void apply()}
        />
      }
    >
      <Stack gap="md">
        <Field label="Codice">
          <PosTextInput
            autoFocus
            accessibilityLabel="Codice"
            autoCapitalize="characters"
            autoCorrect={false}
            value={typed}
            onChangeText={(text) => {
              type(text);
              setErrorText(null);
            }}
            onSubmitEditing={() => void apply()}
          />
        </Field>
        {coupon && <Preview coupon={coupon} totalCents={totalCents} />}
        {offReason !== null && <PosText tone="muted">{offReason}</PosText>}
      </Stack>
    </PosDialog>
  );
}

function Preview({ coupon, totalCents }: { coupon: ServerCoupon; totalCents: number }) {
  const { kind, discountCents, facts } = couponPreview(coupon, totalCents);
  return (
    <View>
      <Row>
        <PosText weight="medium" style={styles.kind}>
          {kind}
        </PosText>
        <PosText weight="bold">{formatCents(-discountCents)}</PosText>
      </Row>
      <PosText variant="caption" tone="muted">
        {facts}
      </PosText>
    </View>
  );
}

const TYPING_PAUSE_MS = 400;
const MIN_CODE_LENGTH = 3;

/** The coupon with exactly this code, once the typing pauses. */
function useCoupon(businessId: string | null, code: string): ServerCoupon | null {
  const [coupon, setCoupon] = useState<ServerCoupon | null>(null);
  useEffect(() => {
    if (businessId === null || code.length < MIN_CODE_LENGTH) return;
    let isWanted = true;
    const ask = setTimeout(() => {
      executeGraphql(PosCouponsDocument, { businessId, search: code }).then(
        ({ coupons }) => isWanted && setCoupon(coupons.find((found) => found.code === code) ?? null),
        (error) => log.warn('coupon: anteprima non letta', error),
      );
    }, TYPING_PAUSE_MS);
    return () => {
      isWanted = false;
      clearTimeout(ask);
      setCoupon(null);
    };
  }, [businessId, code]);
  return coupon;
}

const styles = StyleSheet.create({
  kind: { flex: 1 },
});
