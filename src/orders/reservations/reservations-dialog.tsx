import { StyleSheet, View } from 'react-native';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { ReservationsColumn, type ReservationsColumnProps } from './reservations-column';
import { useReservationActions } from './use-reservation-actions';

interface ReservationsDialogProps extends Omit<ReservationsColumnProps, 'actions'> {
  visible: boolean;
  onDismiss: () => void;
  /** Gets the order of guests who have just come. */
  onArrived: (orderId: string) => void;
}

export function ReservationsDialog({ visible, onDismiss, onArrived, ...column }: ReservationsDialogProps) {
  const { reservations } = column;
  // Kept here, so that whoever closes the list too early still reads what became of it when they open it again.
  const actions = useReservationActions(reservations, onArrived);
  const close = () => {
    actions.forgetFailure();
    onDismiss();
  };
  return (
    <PosDialog
      visible={visible}
      size="wide"
      scrollable={false}
      title="Prenotazioni"
      onDismiss={close}
      cancel={<PosButton label="Chiudi" variant="outlined" color="neutral" onPress={close} />}
    >
      <View style={reservations.online && reservations.rows.length > 0 ? styles.list : styles.notice}>
        {visible && <ReservationsColumn {...column} actions={actions} />}
      </View>
    </PosDialog>
  );
}

const styles = StyleSheet.create({
  // A phone on its side has less.
  list: { height: 480, flexShrink: 1 },
  notice: { minHeight: 96 },
});
