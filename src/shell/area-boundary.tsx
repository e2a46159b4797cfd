import { useEffect, type ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { TILL_MENU_PERMISSIONS } from '../accounts/access/side-menu-voices';
import { useBarSources } from '../accounts/bar/bar-sources';
import { tillCan } from '../store/permissions/till-gate';
import { collectGarbageSoon } from '../ui/kit/collect-garbage-soon';
import { PosButton } from '../ui/kit/controls/pos-button';
import { Screen } from '../ui/kit/surfaces/screen';
import { goToPlace } from '../ui/navigation/go-to-place';
import { hasRoute, useShell } from '../ui/navigation/shell';
import { ErrorCatcher } from '../ui/pages/error-catcher';
import { StateBlock } from '../ui/pages/state-block';

interface AreaBoundaryProps {
  /** As the operator knows it. */
  area: string;
  /** Off where the screens stay after the operator has left. */
  collectOnExit?: boolean;
  children: ReactNode;
}

/** A screen that fails takes its own area along and nothing else. */
export function AreaBoundary({ area, collectOnExit = true, children }: AreaBoundaryProps) {
  useEffect(() => (collectOnExit ? collectGarbageSoon : undefined), [collectOnExit]);
  return (
    <ErrorCatcher what={area} page={(retry) => <AreaFailed area={area} onRetry={retry} />}>
      {children}
    </ErrorCatcher>
  );
}

function AreaFailed({ area, onRetry }: { area: string; onRetry: () => void }) {
  const toFloor = useMaySeeFloor();
  return (
    <Screen belowBar>
      <StateBlock
        icon="triangle-alert"
        tone="danger"
        title={`${area}: qualcosa non ha funzionato`}
        text="La cassa continua a funzionare: gli ordini in coda, le stampe e l’hub non si fermano."
      >
        <PosButton label="Riprova" onPress={onRetry} style={styles.back} />
        <PosButton
          label={toFloor ? 'Torna alla sala' : 'Torna alla Home'}
          color="secondary"
          onPress={() => goToPlace(toFloor ? 'Floor' : 'Home')}
          style={styles.back}
        />
      </StateBlock>
    </Screen>
  );
}

/** Only a till session publishes what it synchronises, and only some of its people may see the floor. */
function useMaySeeFloor(): boolean {
  const shell = useShell();
  const session = useBarSources()?.sync;
  return (
    session != null && hasRoute(shell, 'Floor') && tillCan(session.db, session.locationId, TILL_MENU_PERMISSIONS.floor)
  );
}

const styles = StyleSheet.create({ back: { minWidth: 180 } });
