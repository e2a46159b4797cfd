import { useCallback, useMemo, useState, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import type { RemoteWork } from '../../../api/operations/works/works';
import { isNetworkFailure } from '../../../sync/refusals/work-error-text';
import { Screen } from '../../../ui/kit/surfaces/screen';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors, spacing } from '../../../ui/kit/theme';
import { ErrorState, LoadingState } from '../../../ui/remote/read-states';
import { useTill } from '../../../ui/navigation/till';
import { useWork } from '../../data/online/use-works';
import { taskOnDevice } from './device-copy';
import { TextAction } from '../../planning/form/text-action';
import type { OfficeView } from './office-view';
import { OfficeWork } from './office-work';

/** One work as the cloud has it, to read and to change. */
export const OfficeDetail = (view: OfficeView) => <ReadWork key={view.workId} {...view} />;

function ReadWork(view: OfficeView) {
  const { local, onHold } = view;
  const { state, refetch } = useWork(useTill().locationId, view.workId);
  // What somebody is typing outlives a read that fails, and a work that is somebody else's by now.
  const [isHeld, setHeld] = useState(false);
  const hold = useCallback(
    (isWriting: boolean) => {
      setHeld(isWriting);
      onHold(isWriting);
    },
    [onHold],
  );
  const [read, setRead] = useState<RemoteWork | null>(null);
  const told = state.status === 'ready' ? state.data : read;
  const answer = told ?? (isHeld ? read : null);
  if (answer !== read) setRead(answer);

  const onDevice = useMemo(() => (local?.kind === 'TASK' ? taskOnDevice(local) : null), [local]);
  const isCutOff = state.status === 'error' && isNetworkFailure(state.error);
  const isKnownHere = onDevice !== null && (state.status === 'loading' || isCutOff);
  const work = answer ?? (isKnownHere ? onDevice : null);

  return (
    <Screen belowBar>
      {isKnownHere && isCutOff && (
        <View style={styles.cutOff}>
          <PosText variant="caption" style={styles.why}>
            Senza rete: vedi quello che il telefono sa già.
          </PosText>
          <TextAction label="Riprova" onPress={() => void refetch()} />
        </View>
      )}
      {work && <OfficeWork {...view} work={work} reload={refetch} onHold={hold} />}
      {state.status === 'ready' && !work && (
        <Cover>
          <PosText tone="muted" style={styles.gone}>
            Questo intervento non c&apos;è più o non è più tuo.
          </PosText>
        </Cover>
      )}
      {state.status === 'loading' && !isKnownHere && (
        <Cover>
          <LoadingState />
        </Cover>
      )}
      {state.status === 'error' && !isKnownHere && (
        <Cover>
          <ErrorState error={state.error} onRetry={() => void refetch()} />
        </Cover>
      )}
    </Screen>
  );
}

const Cover = ({ children }: { children: ReactNode }) => <View style={styles.cover}>{children}</View>;

const styles = StyleSheet.create({
  cover: { ...StyleSheet.absoluteFill, justifyContent: 'center', backgroundColor: colors.background },
  cutOff: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    paddingHorizontal: spacing.md,
    backgroundColor: colors.warningSoft,
  },
  why: { flex: 1 },
  gone: { textAlign: 'center', padding: spacing.lg },
});
