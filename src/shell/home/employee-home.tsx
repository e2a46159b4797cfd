import { StyleSheet } from 'react-native';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { useIsPhone } from '../../ui/kit/screen-class';
import { Panel } from '../../ui/kit/surfaces/panel';
import { Screen } from '../../ui/kit/surfaces/screen';
import { PosText } from '../../ui/kit/text/pos-text';
import { hasRoute, useShell } from '../../ui/navigation/shell';
import { usePosNavigation } from '../../ui/navigation/use-pos-navigation';
import { HomeColumn } from './home-column';
import { HOME_SIZES } from './home-size';

interface EmployeeHomeProps {
  locationName: string;
  canUseWork: boolean;
  workLabel?: string;
}

/** The front page of somebody who works without a till. */
export function EmployeeHome({ locationName, canUseWork, workLabel = 'Vai a interventi' }: EmployeeHomeProps) {
  const navigation = usePosNavigation();
  const shell = useShell();
  const isPhone = useIsPhone();
  return (
    <Screen belowBar>
      <HomeColumn
        card={
          <Panel>
            <PosText variant="display" weight="bold" style={styles.name}>
              {locationName}
            </PosText>
          </Panel>
        }
      >
        {canUseWork && hasRoute(shell, 'Work') && (
          <PosButton
            label={workLabel}
            onPress={() => navigation.navigate('Work')}
            style={HOME_SIZES[isPhone ? 'phone' : 'full'].action}
          />
        )}
      </HomeColumn>
    </Screen>
  );
}

const styles = StyleSheet.create({ name: { textAlign: 'center' } });
