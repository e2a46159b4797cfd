import { useSyncExternalStore } from 'react';
import {
  acknowledgeSkippedPreBills,
  currentPreBillAlert,
  subscribePreBillAlert,
} from '../../../print/pre-bills/pre-bill-alert';
import type { AlertEntry } from '../../../ui/alerts/alert-entry';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { PosText } from '../../../ui/kit/text/pos-text';

const usePreBillAlert = () => useSyncExternalStore(subscribePreBillAlert, currentPreBillAlert);

export function usePreBillAlertEntry(): AlertEntry | null {
  const alert = usePreBillAlert();
  if (!alert) return null;
  return {
    id: 'prebill',
    label: alert.label,
    count: 1,
    severity: 'danger',
    icon: 'printer-x',
    detail: <PreBillAlertBody />,
  };
}

function PreBillAlertBody() {
  const alert = usePreBillAlert();
  if (!alert) return null;
  return (
    <>
      <PosText>{alert.text}</PosText>
      {alert.acknowledge && <PosButton label="Ho capito" onPress={acknowledgeSkippedPreBills} />}
    </>
  );
}
