import { useState } from 'react';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import type { RemoteWork } from '../../../api/operations/works/works';
import { Screen } from '../../../ui/kit/surfaces/screen';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors, spacing } from '../../../ui/kit/theme';
import { ErrorState, LoadingState } from '../../../ui/remote/read-states';
import { useWork } from '../../data/online/use-works';
import type { OfficeView } from './office-view';
import { OfficeWork } from './office-work';

/** One work as the cloud has it, to read and to change. */
export const OfficeDetail = (view: OfficeView) => (
  <ReadWork key={JSON.stringify([view.locationId, view.workId])} {...view} />
);

function ReadWork(view: OfficeView) {
  const { state, refetch } = useWork(view.locationId, view.workId);
  // What somebody is typing outlives a read that fails.
  const [work, setWork] = useState<RemoteWork | null>(null);
  const answer = state.status === 'ready' ? state.data : work;
  if (answer !== work) setWork(answer);
  return (
    <Screen belowBar>
      {answer && <OfficeWork {...view} work={answer} reload={refetch} />}
      {state.status === 'ready' && !answer && (
        <Cover>
          <PosText tone="muted" style={styles.gone}>
            Questo intervento non c&apos;è più o non è più tuo.
          </PosText>
        </Cover>
      )}
      {state.status === 'loading' && (
        <Cover>
          <LoadingState />
        </Cover>
      )}
      {state.status === 'error' && (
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
  gone: { textAlign: 'center', padding: spacing.lg },
});
