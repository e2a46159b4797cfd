import { useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { useBarSources } from '../../accounts/bar/bar-sources';
import { InitialsAvatar } from '../../accounts/menu/initials-avatar';
import { useTillAccounts } from '../../accounts/session/linked-accounts/till-accounts';
import { syncSummary } from '../../issues/sync/sync-state';
import type { SyncEngine } from '../../sync/engine/sync-engine';
import { currentLinkState, subscribeLinkState } from '../../sync/link-state';
import { Row } from '../../ui/kit/layout/row';
import { AVATAR_DP } from '../../ui/kit/sizes';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, radius, spacing } from '../../ui/kit/theme';

/** Who is at work and, in a till session, whether the cloud has everything. */
export function MenuUserCard() {
  const { active } = useTillAccounts();
  const engine = useBarSources()?.sync?.engine;
  if (!active) return null;
  return (
    <View style={styles.card}>
      <InitialsAvatar name={active.displayName} size={AVATAR_DP} />
      <View style={styles.texts}>
        <PosText numberOfLines={1} weight="medium">
          {active.displayName}
        </PosText>
        {engine && <SyncLine engine={engine} />}
      </View>
    </View>
  );
}

function SyncLine({ engine }: { engine: SyncEngine }) {
  const status = useSyncExternalStore(engine.subscribe, engine.status);
  const state = useSyncExternalStore(subscribeLinkState, currentLinkState);
  const { label, tone } = syncSummary(status, { state });
  return (
    <Row gap="xs" center>
      <View style={[styles.dot, { backgroundColor: colors[tone] }]} />
      <PosText numberOfLines={1} variant="caption" style={{ color: colors[tone] }}>
        {label}
      </PosText>
    </Row>
  );
}

const styles = StyleSheet.create({
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    paddingHorizontal: spacing.md,
    paddingVertical: spacing.sm,
  },
  texts: { flex: 1 },
  dot: { width: spacing.sm, height: spacing.sm, borderRadius: radius.full },
});
