import { memo } from 'react';
import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import { Tile } from '../../ui/kit/controls/tile';
import { PosIcon } from '../../ui/kit/text/pos-icon';
import { PosText } from '../../ui/kit/text/pos-text';
import { spacing } from '../../ui/kit/theme';
import { orderTitle, type OrderInfo } from './order-info';
import { useNow } from './use-now';

export interface OrderInfoPanelProps {
  info: OrderInfo;
  /** The business has no place for it here. */
  placeHidden?: boolean;
  /** Opens what else there is to know. */
  onPress?: () => void;
  style?: StyleProp<ViewStyle>;
}

/** Where the order is or goes, and whose it is. It draws nothing where the bar has said it all. */
export const OrderInfoPanel = memo(function OrderInfoPanel(panel: OrderInfoPanelProps) {
  const { info, placeHidden = false } = panel;
  const showsPlace = !placeHidden && (!info.inBar || info.fulfillment !== null);
  if (!showsPlace && info.customerName === null) return null;
  return <Panel {...panel} showsPlace={showsPlace} />;
});

function Panel({ info, showsPlace, onPress, style }: OrderInfoPanelProps & { showsPlace: boolean }) {
  const { number, wedged, inBar, customerName, points } = info;
  const title = orderTitle(info, useNow());
  return (
    <Tile
      onPress={onPress}
      accessibilityLabel={wedged ? `${title.text}, fermo` : title.text}
      style={[styles.panel, style]}
    >
      <View style={styles.lines}>
        {showsPlace && (
          // When it has to be ready stands at the end, and a phone cuts that off first.
          <PosText weight="medium" tone={title.late ? 'danger' : 'default'} numberOfLines={inBar ? 2 : 1}>
            {wedged && !inBar && '● '}
            {title.text}
            {!inBar && <PosText tone="muted">{` · ${number}`}</PosText>}
          </PosText>
        )}
        {customerName !== null && (
          <PosText variant="caption" tone="primary" numberOfLines={1}>
            {points === null ? customerName : `${customerName} · ${points} punti`}
          </PosText>
        )}
      </View>
      {onPress && <PosIcon name="chevron-down" tone="muted" />}
    </Tile>
  );
}

const styles = StyleSheet.create({
  panel: { flexDirection: 'row', gap: spacing.sm, paddingVertical: spacing.xs },
  lines: { flexShrink: 1 },
});
