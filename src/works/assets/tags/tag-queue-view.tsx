import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { Row } from '../../../ui/kit/layout/row';
import { Stack } from '../../../ui/kit/layout/stack';
import { TAG_ICON_DP } from '../../../ui/kit/sizes';
import { PosIcon } from '../../../ui/kit/text/pos-icon';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors, radius, spacing } from '../../../ui/kit/theme';
import { usePosNavigation } from '../../../ui/navigation/use-pos-navigation';
import { DetailCard } from '../../../ui/pages/detail/detail-card';
import { DetailScreen } from '../../../ui/pages/detail/detail-screen';
import {
  currentTag,
  needsLockConfirmation,
  type TagItem,
  type TagMark,
  type TagQueue,
} from '../../data/tags/tag-queue';
import { ProgressBar } from '../progress-bar';
import { Shielded } from '../shielded';
import { LockDialog, LockToggle } from './lock-toggle';
import { useTagQueue, type TagQueueStart } from './use-tag-queue';

interface TagQueueViewProps extends TagQueueStart {
  locationId: string;
}

const SHOWN_DONE = 5;

export function TagQueueView({ locationId, ...start }: TagQueueViewProps) {
  const [isAsking, setAsking] = useState(false);
  const { queue, dispatch, markAgain } = useTagQueue(locationId, start, isAsking);
  const { goBack } = usePosNavigation();
  const tag = currentTag(queue);

  function toggleLock(): void {
    const wanted = !queue.lock;
    if (needsLockConfirmation({ ...queue, lock: wanted })) setAsking(true);
    else dispatch({ type: 'setLock', lock: wanted });
  }

  const skip = {
    label: 'Salta',
    onPress: () => dispatch({ type: 'skip' }),
    disabledReason: queue.pendingMark ? 'Il tag è già scritto: aspetta che sia segnato' : null,
  };
  return (
    <Shielded shown={String(queue.index)}>
      <DetailScreen centered actions={tag ? [skip] : []}>
        <Progress queue={queue} />
        {tag ? (
          <WaitingTag tag={tag} next={queue.items[queue.index + 1]} isWritten={queue.pendingMark !== null} />
        ) : (
          <DetailCard>
            <PosText variant="title" weight="bold">
              Tutti i tag della fila sono fatti
            </PosText>
            <PosButton label="Chiudi" variant="outlined" color="neutral" onPress={() => goBack()} />
          </DetailCard>
        )}
        {queue.message && (
          <PosText tone="danger" accessibilityLiveRegion="polite">
            {queue.message}
          </PosText>
        )}
        <LockToggle lock={queue.lock} hint="Dopo la scrittura non si può più modificare." onToggle={toggleLock} />
        {queue.unmarked.length > 0 && (
          <DetailCard>
            {queue.unmarked.map((mark) => (
              <Row key={mark.assetId} center>
                <PosText style={styles.grow}>{mark.code}</PosText>
                <PosButton
                  label="Segna di nuovo"
                  variant="outlined"
                  color="neutral"
                  onPress={() => void markAgain(mark)}
                />
              </Row>
            ))}
          </DetailCard>
        )}
        {queue.done.length > 0 && <DoneTags marks={queue.done.slice(0, SHOWN_DONE)} />}
        <LockDialog
          visible={isAsking}
          onCancel={() => setAsking(false)}
          onLock={() => {
            dispatch({ type: 'confirmLock' });
            dispatch({ type: 'setLock', lock: true });
            setAsking(false);
          }}
        />
      </DetailScreen>
    </Shielded>
  );
}

function Progress({ queue }: { queue: TagQueue }) {
  const { index, items } = queue;
  return (
    <Stack>
      <Row center>
        <PosText variant="title" weight="bold" accessibilityRole="header" style={styles.grow}>
          {currentTag(queue) ? `Tag ${index + 1} di ${items.length}` : 'Fila finita'}
        </PosText>
        <PosText variant="caption" tone="muted">
          Mancano {items.length - index}
        </PosText>
      </Row>
      <ProgressBar done={index} total={items.length} />
    </Stack>
  );
}

const WaitingTag = ({ tag, next, isWritten }: { tag: TagItem; next?: TagItem; isWritten: boolean }) => (
  <DetailCard>
    <Stack style={styles.tag}>
      <View style={styles.icon}>
        <PosIcon name="nfc" tone="primary" size="display" />
      </View>
      <PosText variant="display" weight="bold">
        {tag.code}
      </PosText>
      <PosText weight="bold" style={styles.centred}>
        {isWritten ? 'Tag scritto, lo segno…' : 'Avvicina il tag al retro del telefono'}
      </PosText>
      <PosText variant="caption" tone="muted" style={styles.centred}>
        {next ? `Appena è scritto passi in automatico al successivo, ${next.code}.` : 'È l’ultimo della fila.'}
      </PosText>
    </Stack>
  </DetailCard>
);

const DoneTags = ({ marks }: { marks: readonly TagMark[] }) => (
  <DetailCard>
    {marks.map(({ assetId, code, locked }) => (
      <Row key={assetId} center>
        <PosIcon name="check" tone="primary" />
        <PosText style={styles.grow}>{code}</PosText>
        <PosText variant="caption" tone="muted">
          {locked ? 'scritto e bloccato' : 'scritto'}
        </PosText>
      </Row>
    ))}
  </DetailCard>
);

const styles = StyleSheet.create({
  grow: { flex: 1 },
  tag: { alignItems: 'center', paddingVertical: spacing.sm },
  icon: {
    width: TAG_ICON_DP,
    height: TAG_ICON_DP,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.lg,
    backgroundColor: colors.primaryWash,
  },
  centred: { textAlign: 'center' },
});
