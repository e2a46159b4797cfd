import { memo } from 'react';
import { SubtotalDialog } from '../../../checkout/amount/subtotal-dialog';
import { CheckoutDialog } from '../../../checkout/dialog/checkout-dialog';
import { PaymentsDialog } from '../../../checkout/dialog/payments-dialog';
import { formatCents } from '../../../domain/money/cents';
import { CoversDialog } from '../../../orders/covers/covers-dialog';
import { TablePickerDialog } from '../../../orders/table-picker-dialog';
import { TILL_CHANNEL } from '../../../store/catalogue/kinds';
import { readVatRates } from '../../../store/catalogue/readers/menus';
import { orderTotals } from '../../../store/orders/order-totals';
import { remainingCentsOf, settledCentsOf } from '../../../store/payments/collected-money';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { PosDialog } from '../../../ui/kit/surfaces/pos-dialog';
import { checkoutOffReason } from '../../actions/checkout-off-reason';
import { CourseDialog } from '../../courses/course-dialog';
import { TillItemDialog } from '../../free-line/till-item-dialog';
import { ModifierDialog } from '../../modifiers/modifier-dialog';
import { OrderNoteDialog } from '../../notes/order-note-dialog';
import { SearchDialog } from '../../search/search-dialog';
import { addTillItem } from '../gestures/add-till-item';
import { channelProducts } from '../gestures/channel-products';
import { openCheckout } from '../gestures/checkout';
import { confirmCovers, soldCover } from '../gestures/covers';
import { lineControls, saveModifiers } from '../gestures/modifiers';
import { pickProduct } from '../gestures/pick-product';
import { confirmPrebillDiscard, runPrebill } from '../gestures/prebill';
import { callCourse } from '../gestures/send-to-kitchen';
import { chooseTable, seat } from '../gestures/tables';
import type { RegisterPage } from '../register-page';
import type { RegisterState } from '../register-state';
import type { OrderLoyalty } from '../use-order-loyalty';
import { CourseActions } from './course-actions';
import { Coupon } from './coupon';
import { Fulfillment } from './fulfillment';
import { OrderInfo } from './order-info';
import { Scanner } from './scanner';

export interface RegisterDialogsProps {
  page: RegisterPage;
  state: RegisterState;
  /** Where the order is. */
  place: string;
  loyalty: OrderLoyalty | null;
  online: boolean;
  wide: boolean;
}

const isAnyOpen = ({ state: { dialog, explained, checkout } }: RegisterDialogsProps) =>
  Boolean(dialog ?? explained ?? checkout);

/** Every window of the register. While all are closed, a tap on a product doesn't touch them. */
export const RegisterDialogs = memo(
  function RegisterDialogs(props: RegisterDialogsProps) {
    return (
      <>
        <OrderQuestions {...props} />
        <Checkout {...props} />
        <Explanation {...props} />
      </>
    );
  },
  (before, after) => !isAnyOpen(before) && !isAnyOpen(after),
);

function OrderQuestions({ page, state: { dialog, snapshot }, place, loyalty, wide }: RegisterDialogsProps) {
  const { db, closeDialog } = page;
  const { orderId } = snapshot;
  const locationId = page.locationId ?? '';
  const canWrite = page.writeReason === undefined;
  const isOpen = (kind: NonNullable<typeof dialog>['kind']) => dialog?.kind === kind;
  const cover = soldCover(page);
  const coverPriceCents = cover?.priceCents ?? null;
  const table = dialog?.kind === 'table' ? dialog : null;
  const seating = dialog?.kind === 'seat' ? dialog : null;
  const target = dialog?.kind === 'modifiers' ? dialog.target : null;
  const covers = dialog?.kind === 'covers' ? dialog : null;
  const discard = dialog?.kind === 'prebillDiscard' ? dialog : null;
  return (
    <>
      <OrderInfo page={page} visible={isOpen('info')} place={place} loyalty={loyalty} />
      <Fulfillment page={page} opened={dialog?.kind === 'fulfillment' ? dialog : null} />
      <TablePickerDialog
        visible={table !== null}
        onCancel={closeDialog}
        onSelect={(id, name) => chooseTable(page, { id, name }, table!.move)}
      />
      <CoversDialog
        visible={seating !== null}
        tableName={seating?.table.name ?? ''}
        coverPriceCents={coverPriceCents}
        onCancel={closeDialog}
        onConfirm={(people) => seat(page, { tableId: seating!.table.id, people }, seating!.move)}
      />
      <CoversDialog
        visible={covers !== null}
        tableName={place}
        coverPriceCents={coverPriceCents}
        initialPeople={covers?.people}
        title={`${place} · coperti`}
        confirmLabel="Salva"
        onCancel={closeDialog}
        onConfirm={(wanted) => confirmCovers(page, covers!.people, wanted)}
      />
      <CourseDialog
        visible={isOpen('course')}
        orderId={orderId}
        canWrite={canWrite}
        onDismiss={closeDialog}
        onChanged={page.changed}
        onSendCourse={(courseItemId) => callCourse(page, courseItemId)}
      />
      <CourseActions page={page} entryKey={dialog?.kind === 'courseActions' ? dialog.entryKey : null} />
      <ModifierDialog
        target={target}
        canWrite={canWrite}
        narrow={!wide}
        lineControls={target && lineControls(page, target)}
        onTyping={page.noteTyped}
        onDismiss={closeDialog}
        onConfirm={(choice) => void saveModifiers(page, target!, choice)}
      />
      <PosDialog
        visible={discard !== null}
        title="Preconto e scarta"
        text={`Stampo il preconto di ${formatCents(discard?.totalCents ?? 0)} e scarto l’ordine: sparisce dalla cassa e non si incassa.`}
        page={discard?.lines}
        onDismiss={closeDialog}
        cancel={<PosButton label="Annulla" variant="outlined" color="neutral" onPress={closeDialog} />}
        actions={
          <PosButton
            label="Stampa e scarta"
            color="error"
            onPress={() => confirmPrebillDiscard(page, discard!.lines)}
          />
        }
      />
      {dialog?.kind === 'tillItem' && (
        <TillItemDialog
          target={dialog.target}
          vatRates={readVatRates(db, locationId)}
          writeReason={page.writeReason}
          onTyping={page.noteTyped}
          onAdd={(item) => addTillItem(page, dialog.target, item)}
          onDismiss={closeDialog}
        />
      )}
      {isOpen('orderNote') && (
        <OrderNoteDialog
          orderId={orderId}
          writeReason={page.writeReason}
          onTyping={page.noteTyped}
          onDismiss={closeDialog}
          onChanged={page.changed}
        />
      )}
      {isOpen('search') && (
        <SearchDialog
          channel={page.state.snapshot.order?.channel ?? TILL_CHANNEL}
          products={channelProducts(page)}
          writeReason={page.writeReason}
          onPick={(productId) => {
            // The product may have a question of its own.
            if (page.takeAnswer()) void pickProduct(page, productId);
          }}
          onDismiss={closeDialog}
        />
      )}
      {isOpen('subtotal') && <Subtotal page={page} />}
      <PaymentsDialog visible={isOpen('payments')} onDismiss={closeDialog} orderId={orderId} />
      {isOpen('coupon') && <Coupon page={page} />}
      <Scanner page={page} visible={isOpen('scan')} />
    </>
  );
}

function Subtotal({ page }: { page: RegisterPage }) {
  const { db, orderId } = page;
  const { totalCents } = orderTotals(db, orderId);
  return (
    <SubtotalDialog
      dueCents={remainingCentsOf(db, orderId, totalCents)}
      partial={settledCentsOf(db, orderId) > 0}
      blockedReason={checkoutOffReason(db, orderId, totalCents)}
      onCollect={() => openCheckout(page, { quick: 'cash' })}
      onDismiss={page.closeDialog}
    />
  );
}

function Checkout({ page, state, online }: RegisterDialogsProps) {
  return (
    <CheckoutDialog
      opened={state.checkout}
      online={online}
      prebillMode={page.layout.buttonOf('prebill')?.prebillMode}
      onPrebillDiscard={(signer) => void runPrebill(page, 'discard', signer)}
      onClose={page.closeCheckout}
      onChanged={page.changed}
      tellDisplay={page.tellDisplay}
    />
  );
}

function Explanation({ page, state: { explained } }: RegisterDialogsProps) {
  const { title = '', body, isFailure } = explained ?? {};
  return (
    <PosDialog
      visible={explained !== null}
      title={title}
      text={isFailure ? null : body}
      problem={isFailure ? body : null}
      onDismiss={page.closeExplanation}
      actions={<PosButton label="Ho capito" onPress={page.closeExplanation} />}
    />
  );
}
