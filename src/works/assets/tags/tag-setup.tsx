import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Row } from '../../../ui/kit/layout/row';
import { PosIcon } from '../../../ui/kit/text/pos-icon';
import { PosText } from '../../../ui/kit/text/pos-text';
import { DetailCard } from '../../../ui/pages/detail/detail-card';
import { DetailScreen } from '../../../ui/pages/detail/detail-screen';
import type { TagItem } from '../../data/tags/tag-queue';
import { LockDialog, LockToggle } from './lock-toggle';

interface TagSetupProps {
  /** At least one. */
  items: readonly TagItem[];
  onStart: (lock: boolean) => void;
}

export function TagSetup({ items, onStart }: TagSetupProps) {
  const [lock, setLock] = useState(true);
  const [isAsking, setAsking] = useState(false);
  const codes = [...new Set([items[0], items.at(-1)])].map((item) => item?.code);
  const start = lock
    ? { label: 'Blocca', onPress: () => setAsking(true) }
    : { label: 'Scrivi', onPress: () => onStart(false) };
  return (
    <DetailScreen centered actions={[{ ...start, isMain: true }]}>
      <PosText variant="title" weight="bold" accessibilityRole="header">
        Quanti tag scrivi?
      </PosText>
      <DetailCard>
        <Row center>
          <View style={styles.grow}>
            <PosText>Beni senza tag</PosText>
            <PosText variant="caption" tone="muted">
              {codes.join(' … ')}
            </PosText>
          </View>
          <PosText variant="title" weight="bold">
            {items.length}
          </PosText>
        </Row>
      </DetailCard>
      <LockToggle lock={lock} hint="Consigliato: nessuno potrà riscriverlo." onToggle={() => setLock(!lock)} />
      <Row center>
        <PosIcon name="info" tone="muted" />
        <PosText variant="caption" tone="muted" style={styles.grow}>
          Se un tag si rovina, ne scrivi uno nuovo con lo stesso link.
        </PosText>
      </Row>
      <LockDialog
        visible={isAsking}
        onCancel={() => setAsking(false)}
        onLock={() => {
          setAsking(false);
          onStart(true);
        }}
      />
    </DetailScreen>
  );
}

const styles = StyleSheet.create({ grow: { flex: 1 } });
