import { PosButton } from '../../ui/kit/controls/pos-button';
import { useObserved } from '../../ui/kit/observed';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { cardAlerts, readCardAlert } from './card-alert';

/** Stands once around everything that takes cards. */
export function CardAlertDialog() {
  const [alert] = useObserved(cardAlerts);
  if (!alert) return null;
  const { title, body, onConfirm } = alert;
  const close = () => void readCardAlert(alert);
  const confirm = () => {
    if (readCardAlert(alert)) onConfirm?.();
  };
  return (
    <PosDialog
      visible
      icon={{ name: 'triangle-alert', tone: 'warning' }}
      title={title}
      text={body}
      page={title + body}
      onDismiss={close}
      cancel={onConfirm && <PosButton label="Annulla" color="neutral" variant="outlined" onPress={close} />}
      actions={<PosButton label={onConfirm ? 'Emetti lo stesso' : 'Ho capito'} onPress={confirm} />}
    />
  );
}
