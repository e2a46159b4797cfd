import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useState, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { graphqlExecutor } from '../../api/execute-graphql';
import { PosPressable } from '../../ui/kit/controls/pos-pressable';
import { useObserved } from '../../ui/kit/observed';
import { MIN_TARGET_DP } from '../../ui/kit/sizes';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, radius, spacing } from '../../ui/kit/theme';
import { useTill } from '../../ui/navigation/till';
import { OnlineOrders } from './online-orders';
import type { AwayChannel } from './read-channel-orders';

interface OnlineOrdersToggleProps {
  channel: AwayChannel;
  canWrite: boolean;
  onFailure(sentence: string): void;
}

/** Stops guests from ordering online when the kitchen can't keep up. */
export function OnlineOrdersToggle({ channel, canWrite, onFailure }: OnlineOrdersToggleProps) {
  const { engine, locationId } = useTill();
  const [orders] = useState(() => new OnlineOrders(graphqlExecutor, locationId, channel));
  const { entry, isChanging } = useObserved(orders.state);
  const online = useSyncExternalStore(engine.subscribe, () => engine.status().online);
  useFocusEffect(
    useCallback(() => {
      if (online) void orders.read();
    }, [orders, online]),
  );
  if (!online || entry === null) return null;
  const isOn = !entry.paused;
  const isOff = !canWrite || isChanging;
  const toggle = async () => {
    const failure = await orders.toggle();
    if (failure !== null) onFailure(failure);
  };
  return (
    <PosPressable
      accessibilityRole="switch"
      accessibilityLabel="Ordini online"
      accessibilityState={{ checked: isOn, disabled: isOff }}
      onPress={isOff ? undefined : () => void toggle()}
      style={styles.toggle}
    >
      <PosText tone={canWrite ? 'default' : 'muted'}>Ordini online</PosText>
      <View style={[styles.track, isOn && styles.on]}>
        <View style={styles.thumb} />
      </View>
    </PosPressable>
  );
}

const THUMB_DP = 20;

const styles = StyleSheet.create({
  toggle: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm, minHeight: MIN_TARGET_DP },
  track: {
    width: 2 * THUMB_DP + spacing.xs,
    padding: 2,
    alignItems: 'flex-start',
    borderRadius: radius.full,
    backgroundColor: colors.settled,
  },
  on: { alignItems: 'flex-end', backgroundColor: colors.primary },
  thumb: { width: THUMB_DP, height: THUMB_DP, borderRadius: radius.full, backgroundColor: colors.surface },
});
