import type { ReactNode } from 'react';
import { View } from 'react-native';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { Stack } from '../../ui/kit/layout/stack';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../ui/kit/text/pos-text';
import { wayOut } from '../dialog/stage';
import { lastSyncText, orderTitle, wedgedText, type OrderInfo, type OrderReach } from './order-info';
import { useNow } from './use-now';

export interface OrderInfoDialogProps {
  visible: boolean;
  info: OrderInfo;
  reach: OrderReach;
  wedgedRule: string | null;
  /** Only for an operator who may write. */
  onChangeTable?: () => void;
  onDismiss: () => void;
  /** Whose order it is, and what their points buy. */
  children?: ReactNode;
}

/** What there is to know about the order as a whole. */
export function OrderInfoDialog(props: OrderInfoDialogProps) {
  const { visible, info, reach, wedgedRule, onChangeTable, onDismiss, children } = props;
  const now = useNow();
  return (
    <PosDialog
      visible={visible}
      title={orderTitle(info, now).text}
      onDismiss={onDismiss}
      cancel={wayOut('Chiudi', onDismiss)}
      actions={onChangeTable && <PosButton label="Cambia tavolo" onPress={onChangeTable} />}
    >
      {visible && (
        <Stack gap="md">
          <View>
            <PosText>{info.number}</PosText>
            <PosText variant="caption" tone="muted">
              {lastSyncText(reach, now)}
            </PosText>
          </View>
          {info.wedged && <PosText tone="danger">{wedgedText(wedgedRule)}</PosText>}
          {children}
        </Stack>
      )}
    </PosDialog>
  );
}
