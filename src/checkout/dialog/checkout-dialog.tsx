import { useEffect, useLayoutEffect, useMemo, useReducer, useState, useSyncExternalStore } from 'react';
import { StyleSheet } from 'react-native';
import { graphqlExecutor } from '../../api/execute-graphql';
import type { CheckoutEvent } from '../../domain/guest-display/display-events';
import { useGuestPays } from '../../ui/kit/guest-pays';
import { useKeyboardVisible } from '../../ui/kit/keyboard-visible';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { useObserved } from '../../ui/kit/observed';
import { PosText } from '../../ui/kit/text/pos-text';
import { spacing } from '../../ui/kit/theme';
import { useTill } from '../../ui/navigation/till';
import { useGiftCardLookup } from '../gift-cards/gift-card-lookup';
import { useDisplayFeed } from '../guest-display/use-display-feed';
import { moneyInHand } from '../money-in-hand';
import { createCheckoutServices } from '../services/checkout-services';
import { Checkout, type CheckoutHost } from './checkout';
import type { CheckoutOpened } from './checkout-opened';
import { checkoutView, type CheckoutPlace } from './checkout-view';
import { StageScroll } from './stage-scroll';
import type { Stage } from './stage';
import { stageOf } from './stages';
import { watchOrder } from './watch-order';

export interface CheckoutDialogProps extends Omit<CheckoutHost, keyof CheckoutPlace> {
  /** Shown while there is one. Another record is another opening, and starts afresh. */
  opened: CheckoutOpened | null;
  /** The till has reached the cloud lately. */
  online: boolean;
  /** What the guests should see. */
  tellDisplay(event: CheckoutEvent): void;
}

/** Takes the money for an order. */
export function CheckoutDialog({ opened, online, tellDisplay, ...register }: CheckoutDialogProps) {
  const { db, locationId } = useTill();
  const services = useMemo(() => createCheckoutServices({ db, locationId, online }), [db, locationId, online]);
  const host = { ...register, db, locationId, services };
  const [checkout, begin] = useState<Checkout | null>(null);
  if (opened && opened !== checkout?.opened) begin(new Checkout(opened, host));
  return (
    checkout && <CheckoutWindow checkout={checkout} host={host} visible={opened !== null} tellDisplay={tellDisplay} />
  );
}

const NOTHING: Stage = { body: null };

interface CheckoutWindowProps extends Pick<CheckoutDialogProps, 'tellDisplay'> {
  checkout: Checkout;
  host: CheckoutHost;
  visible: boolean;
}

function CheckoutWindow({ checkout, host, visible, tellDisplay }: CheckoutWindowProps) {
  useLayoutEffect(() => checkout.serve(host, visible));
  useLayoutEffect(() => checkout.leave, [checkout]);
  const state = useSyncExternalStore(checkout.subscribe, checkout.getState);
  useObserved(moneyInHand());
  const [isSearching, onSearching] = useState(false);
  const isTyping = useKeyboardVisible() && isSearching;
  const view = visible ? checkoutView(host, checkout.opened, state) : null;

  // A payment that nothing blocks is over before there is anything to show.
  const confirmsItself = view !== null && checkout.confirmsItself(view);
  useEffect(() => {
    if (view) checkout.confirmByItself(view);
  });

  const isShown = view !== null && !confirmsItself;
  useGuestPays(visible);
  const { db, locationId } = host;
  const { orderId } = checkout.opened;
  useDisplayFeed(isShown ? view : null, tellDisplay);
  const [, drawAgain] = useReducer((times: number) => times + 1, 0);
  useEffect(
    () => (isShown ? watchOrder(graphqlExecutor, { db, locationId }, orderId, drawAgain) : undefined),
    [isShown, db, locationId, orderId],
  );

  const readsGiftCard = view?.giftCard?.isChosen === true && view.giftCard.offReason === null;
  const giftCard = useGiftCardLookup(state.giftCard, readsGiftCard);

  const { body, ...frame } = view ? stageOf({ checkout, view, host, giftCard, isTyping, onSearching }) : NOTHING;
  return (
    <PosDialog
      visible={isShown}
      size="wide"
      title={checkout.opened.invoice ? 'Fattura' : 'Cassa'}
      scrollable={false}
      onDismiss={checkout.close}
      {...frame}
    >
      <StageScroll page={frame.compact ? 'customer' : state.stage.kind} end={readsGiftCard ? giftCard.status : null}>
        {body}
      </StageScroll>
      {state.errorText !== null && (
        <PosText tone="danger" accessibilityRole="alert" style={styles.error}>
          {state.errorText}
        </PosText>
      )}
    </PosDialog>
  );
}

const styles = StyleSheet.create({ error: { marginTop: spacing.md } });
