import { useState } from 'react';
import { Dimensions, StyleSheet, View } from 'react-native';
import { FISCAL_CLOSE_PERMISSION, TILL_MENU_PERMISSIONS } from '../../accounts/access/side-menu-voices';
import { SalesChannel } from '../../api/schema-enums';
import { canOpenCounter, openCounterOrder } from '../../orders/counter-orders';
import type { LocalDb } from '../../store/local-db';
import { hasPermission } from '../../store/permissions/active-permissions';
import { tillCan } from '../../store/permissions/till-gate';
import { readMenuInForce } from '../../store/session/menu-in-force';
import { channelBlockedReason } from '../../store/session/session-menus';
import { readTillIdentity } from '../../store/session/till-identity';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { Stack } from '../../ui/kit/layout/stack';
import { useIsPhone } from '../../ui/kit/screen-class';
import { APP_BAR_SLOT_DP, HOME_FOOTER_DP, HOME_FULL_HEIGHT_DP } from '../../ui/kit/sizes';
import { Screen } from '../../ui/kit/surfaces/screen';
import { colors, stroke } from '../../ui/kit/theme';
import { hasRoute, useShell, type Shell } from '../../ui/navigation/shell';
import { useTill } from '../../ui/navigation/till';
import { usePosNavigation } from '../../ui/navigation/use-pos-navigation';
import type { RouteName } from '../../ui/routes/route-params';
import { useStored } from '../../ui/use-stored';
import { HomeColumn } from './home-column';
import { HOME_SIZES } from './home-size';
import { TillCard } from './till-card';

interface HomeScreenProps {
  canUseWork?: boolean;
  workLabel?: string;
}

/** Which till this is, and where whoever is at work may go from here. */
function readWays(db: LocalDb, shell: Shell) {
  const till = readTillIdentity(db);
  const opens = (route: RouteName, allowed: (db: LocalDb, locationId: string) => boolean) =>
    till.locationId !== null && hasRoute(shell, route) && allowed(db, till.locationId);
  return {
    till,
    menu: readMenuInForce(db),
    toFloor: opens('Floor', (...here) => tillCan(...here, TILL_MENU_PERMISSIONS.floor)),
    toCounter: opens('Register', canOpenCounter),
    toFiscalClose: !till.handheld && opens('FiscalClose', (...here) => hasPermission(...here, FISCAL_CLOSE_PERMISSION)),
  };
}

/** The front page of a till session. */
export function HomeScreen({ canUseWork = false, workLabel = 'Vai a interventi' }: HomeScreenProps) {
  const { db } = useTill();
  const shell = useShell();
  const { till, menu, toFloor, toCounter, toFiscalClose } = useStored((stored) => readWays(stored, shell), [shell]);
  const navigation = usePosNavigation();
  const isPhone = useIsPhone();
  // A first guess, so that the page needn't jump once it is measured.
  const [bodyHeight, setBodyHeight] = useState(
    () => Dimensions.get('window').height - APP_BAR_SLOT_DP - HOME_FOOTER_DP,
  );
  const size = HOME_SIZES[isPhone ? 'phone' : bodyHeight < HOME_FULL_HEIGHT_DP ? 'compact' : 'full'];

  const openCounter = () => {
    const orderId = openCounterOrder(db, till.locationId!);
    navigation.navigate('Service', { screen: 'Register', params: { orderId } });
  };

  const fiscalClose = toFiscalClose && (
    <PosButton
      label="Chiusura cassa"
      variant="outlined"
      color="neutral"
      onPress={() => navigation.navigate('FiscalClose')}
    />
  );

  return (
    <Screen belowBar>
      <HomeColumn
        onLayout={({ nativeEvent }) => setBodyHeight(nativeEvent.layout.height)}
        card={<TillCard till={till} size={size} />}
      >
        <Stack>
          {toFloor && (
            <PosButton
              label="Vai alla sala"
              onPress={() => navigation.navigate('Service', { screen: 'Floor' })}
              disabledReason={channelBlockedReason(menu, SalesChannel.DineIn)}
              style={size.action}
            />
          )}
          {toCounter && (
            <PosButton label="Vai al banco" {...(toFloor && SECOND)} onPress={openCounter} style={size.action} />
          )}
          {canUseWork && hasRoute(shell, 'Work') && (
            <PosButton label={workLabel} {...SECOND} onPress={() => navigation.navigate('Work')} style={size.action} />
          )}
        </Stack>
        {isPhone && <View style={styles.foot}>{fiscalClose}</View>}
      </HomeColumn>
      {!isPhone && fiscalClose && <View style={styles.footer}>{fiscalClose}</View>}
    </Screen>
  );
}

const SECOND = { variant: 'outlined', color: 'neutral' } as const;

const styles = StyleSheet.create({
  foot: { flexGrow: 1, justifyContent: 'flex-end' },
  footer: {
    height: HOME_FOOTER_DP,
    alignItems: 'center',
    justifyContent: 'center',
    borderTopWidth: stroke.thin,
    borderTopColor: colors.hairline,
  },
});
