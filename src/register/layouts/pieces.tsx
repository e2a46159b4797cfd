import type { ReactNode } from 'react';
import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import { OrderInfoPanel } from '../../checkout/order-info/order-info-panel';
import { OrderTroubles } from '../../checkout/order-troubles';
import { CatalogEditCard } from '../../menu/edit/card/catalog-edit-card';
import { useMenuEdit } from '../../menu/edit/mode/menu-edit-session';
import { MenuPanel } from '../../menu/menu-panel';
import { ZoneText } from '../../menu/tiles/register-appearance';
import { routeTicketItems } from '../../printers/sheets/route-items';
import { PosPressable } from '../../ui/kit/controls/pos-pressable';
import { useTill } from '../../ui/navigation/till';
import { Keypad } from '../keypad/keypad';
import { SubmitButton, type SubmitButtonProps } from '../kitchen-send/submit-button';
import { OrderLines } from '../lines/order-lines';
import type { RegisterViewProps } from '../screen/register-view-props';
import { TotalSlot } from './total-slot';

// The parts of a register, whatever layout they stand in.

interface PieceProps {
  view: RegisterViewProps;
}

interface StyledPieceProps extends PieceProps {
  style?: StyleProp<ViewStyle>;
}

/** A tap that no control takes lets go of the selected lines. */
export const RegisterGround = ({ view, style, children }: StyledPieceProps & { children: ReactNode }) => (
  <PosPressable accessible={false} pressedVeil={false} onPress={view.onSelectionConsumed} style={[styles.fill, style]}>
    {children}
  </PosPressable>
);

export const MenuPiece = ({ view, columns, narrow }: PieceProps & { columns: number; narrow?: boolean }) => (
  <MenuPanel
    channel={view.channel}
    menu={view.menu}
    columns={columns}
    canWrite={view.canWrite}
    online={view.online}
    session={view.menuEdit}
    narrow={narrow}
    onPick={view.onPick}
  />
);

/** While the menu is being changed, what was touched of it is changed here: over the order, or in a window of its own. */
export function MenuEditPiece({ view, style }: StyledPieceProps) {
  const { locationId } = useTill();
  const { channel, online, menuEdit } = view;
  const { editing, target, section } = useMenuEdit(menuEdit);
  if (!editing) return null;
  const card = (
    <CatalogEditCard
      {...{ channel, online, target, section }}
      dialog={style === undefined}
      routeItems={routeTicketItems}
      onClose={() => menuEdit.select(null)}
      onDone={() => menuEdit.resync(locationId)}
    />
  );
  return style === undefined ? card : <View style={style}>{card}</View>;
}

export const InfoPiece = ({ view, style, placeHidden }: StyledPieceProps & { placeHidden?: boolean }) => (
  <OrderInfoPanel info={view.info} placeHidden={placeHidden} onPress={view.onShowInfo} style={style} />
);

export const LinesPiece = ({ view }: PieceProps) => (
  <>
    <ZoneText zone="orderLines">
      <OrderLines
        orderId={view.orderId}
        selection={view.selection}
        activeCourseId={view.activeCourseId}
        onToggle={view.onToggleLine}
        onBlocked={view.onBlocked}
        onReorder={view.onReorderLines}
        onStep={view.onStepLine}
        onSplit={view.onSplitLine}
        canSplit={view.canSplitLine}
      />
    </ZoneText>
    <OrderTroubles orderId={view.orderId} />
  </>
);

export const TotalPiece = ({ view, style }: StyledPieceProps) => (
  <TotalSlot
    totalCents={view.totalCents}
    remainingCents={view.remainingCents}
    heldPaidCents={view.heldPaidCents}
    state={view.confirmState}
    onPress={view.onShowPayments}
    style={style}
  />
);

export const SubmitPiece = ({
  view,
  ...button
}: StyledPieceProps & Pick<SubmitButtonProps, 'variant' | 'look' | 'room'>) => (
  <SubmitButton
    {...button}
    confirmState={view.confirmState}
    newLineCount={view.newLineCount}
    firedLineCount={view.firedLineCount}
    canWrite={view.canWrite}
    isOpen={view.isOpen}
    onAskSubmit={view.onAskSubmit}
  />
);

export const KeypadPiece = ({ view, fill }: PieceProps & { fill?: boolean }) => (
  <Keypad
    orderId={view.orderId}
    selection={view.selection}
    activeCourseId={view.activeCourseId}
    mode={view.keypadMode}
    typed={view.confirmState.store.get()}
    approve={view.approve}
    orderRevision={view.orderRevision}
    disabled={!view.canWrite || !view.isOpen}
    fill={fill}
    onClear={view.onClearOrder}
    onExplain={view.onExplain}
    onModeChange={view.onModeChange}
    onConfirmStateChange={view.onConfirmStateChange}
    onSelectionConsumed={view.onSelectionConsumed}
    onChanged={view.onChanged}
  />
);

const styles = StyleSheet.create({ fill: { flex: 1 } });
