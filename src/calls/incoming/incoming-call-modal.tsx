import { useCallback, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useTillAccounts } from '../../accounts/session/linked-accounts/till-accounts';
import type { PhoneCaller } from '../../platform/hands-free/link-to-phone';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { PosPressable } from '../../ui/kit/controls/pos-pressable';
import { LARGE_TARGET_DP } from '../../ui/kit/sizes';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { PosIcon } from '../../ui/kit/text/pos-icon';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, floatShadow, radius, spacing } from '../../ui/kit/theme';
import { useCallers } from '../link/call-provider';
import { CallActions, UNKNOWN_NUMBER, type CallActionsProps } from './call-actions';

type Look = 'open' | 'minimised' | 'closed';

/** Comes up over whatever is on screen when the phone rings. */
export function IncomingCallModal({ db, engine }: Pick<CallActionsProps, 'db' | 'engine'>) {
  const { locked } = useTillAccounts();
  const [caller, setCaller] = useState<PhoneCaller | null>(null);
  const [look, setLook] = useState<Look>('closed');
  useCallers(
    useCallback((next: PhoneCaller) => {
      setCaller(next);
      setLook('open');
    }, []),
  );
  if (!caller) return null;
  const close = () => setLook('closed');
  const minimise = () => setLook('minimised');

  return (
    <>
      <PosDialog
        // It would stay over the lock page, where anybody could open an order.
        visible={look === 'open' && !locked}
        title="Chiamata in arrivo"
        icon={{ name: 'phone-incoming', tone: 'primary' }}
        onDismiss={minimise}
        cancel={<PosButton label="Ignora" variant="outlined" color="neutral" onPress={close} />}
      >
        <CallActions
          db={db}
          engine={engine}
          phoneNumber={caller.number}
          callerName={caller.name}
          onNavigated={close}
          onAttend={minimise}
        />
      </PosDialog>
      {look === 'minimised' && !locked && (
        <WaitingCall number={caller.number || UNKNOWN_NUMBER} onPress={() => setLook('open')} />
      )}
    </>
  );
}

const WaitingCall = ({ number, onPress }: { number: string; onPress: () => void }) => (
  <View style={styles.corner}>
    <PosPressable
      accessibilityRole="button"
      accessibilityLabel={`Chiamata in attesa da ${number}`}
      onPress={onPress}
      style={styles.waiting}
    >
      <PosIcon name="phone-incoming" tone="onAccent" size="title" />
      <PosText weight="medium" tone="onAccent">
        {number}
      </PosText>
    </PosPressable>
  </View>
);

const styles = StyleSheet.create({
  // On the right are the buttons that take the money.
  corner: { position: 'absolute', left: spacing.lg, bottom: spacing.lg },
  waiting: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    minHeight: LARGE_TARGET_DP,
    paddingHorizontal: spacing.lg,
    borderRadius: radius.full,
    backgroundColor: colors.primary,
    ...floatShadow.panel,
  },
});
