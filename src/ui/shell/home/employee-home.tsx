import { ScrollView, StyleSheet } from 'react-native';
import { PosButton } from '../../kit/controls/pos-button';
import { useIsPhone } from '../../kit/screen-class';
import { HOME_COLUMN_DP } from '../../kit/sizes';
import { Panel } from '../../kit/surfaces/panel';
import { Screen } from '../../kit/surfaces/screen';
import { PosText } from '../../kit/text/pos-text';
import { spacing } from '../../kit/theme';
import { usePosNavigation } from '../navigation/use-pos-navigation';
import { hasRoute, useShell } from '../shell';
import { HOME_SIZES } from './home-size';

export interface EmployeeHomeProps {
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
      <ScrollView contentContainerStyle={[styles.body, !isPhone && styles.column]}>
        <Panel>
          <PosText variant="display" weight="bold" style={styles.name}>
            {locationName}
          </PosText>
        </Panel>
        {canUseWork && hasRoute(shell, 'Work') && (
          <PosButton
            label={workLabel}
            onPress={() => navigation.navigate('Work')}
            style={HOME_SIZES[isPhone ? 'phone' : 'full'].action}
          />
        )}
      </ScrollView>
    </Screen>
  );
}

const styles = StyleSheet.create({
  body: { flexGrow: 1, padding: spacing.md, gap: spacing.md },
  column: {
    width: '100%',
    maxWidth: HOME_COLUMN_DP,
    paddingHorizontal: 0,
    alignSelf: 'center',
    justifyContent: 'center',
  },
  name: { textAlign: 'center' },
});
