import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useBarSources } from '../../accounts/bar/bar-sources';
import { troubleLabel } from '../../domain/troubles/trouble';
import { hubService } from '../../links/hub/hub';
import type { SyncEverything } from '../../sync/pull/manual-sync';
import { PosPressable } from '../../ui/kit/controls/pos-pressable';
import { useObserved } from '../../ui/kit/observed';
import { APP_BAR_BUTTON_DP, MIN_TARGET_DP } from '../../ui/kit/sizes';
import type { IconName } from '../../ui/kit/text/icon-glyphs';
import { PosIcon } from '../../ui/kit/text/pos-icon';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, floatRadius, fontSize, line, radius, spacing, stroke } from '../../ui/kit/theme';
import { useTill } from '../../ui/navigation/till';
import { SyncDesk, type SyncDeskState } from './sync-desk';
import { SyncDialog } from './sync-dialog';
import { fullHeadline, isOutOfReach, syncStateOf, type SyncState } from './sync-state';

/** In the app bar of a till session: how far everything that was done here is on its way to the cloud. */
export function SyncIcon(props: SyncIconProps) {
  const { locationId } = useTill();
  return useBarSources()?.sync ? <SyncStatusButton key={locationId} {...props} /> : null;
}

interface SyncIconProps {
  syncEverything: SyncEverything;
}

function SyncStatusButton({ syncEverything }: SyncIconProps) {
  const { db, engine, locationId } = useTill();
  const [desk] = useState(() => new SyncDesk(db, engine, locationId, syncEverything, receiptsHere));
  useEffect(() => desk.follow(), [desk]);
  const shown = useObserved(desk.state);
  const [isOpen, setOpen] = useState(false);

  const { status, link, notes, trifles } = shown;
  const state = syncStateOf(status, link);
  const [news] = [...notes, ...trifles];
  const warning = news ? `, avviso: ${troubleLabel(news)}` : '';
  const close = () => {
    setOpen(false);
    desk.forget();
  };
  return (
    <>
      <PosPressable
        accessibilityRole="button"
        accessibilityLabel={`Stato della sincronizzazione: ${fullHeadline(status, link)}${warning}`}
        onPress={() => setOpen(true)}
        hitSlop={(MIN_TARGET_DP - APP_BAR_BUTTON_DP) / 2}
        style={[styles.button, state === 'stuck' && styles.stuck]}
      >
        <PosIcon name={glyphOf(state, shown)} tone={TINTS[state]} size="title" />
        {state === 'working' && (
          <View style={styles.bubble}>
            <PosText tone="onAccent" weight="bold" style={styles.count}>
              {status.pending}
            </PosText>
          </View>
        )}
        {news && <View style={styles.dot} />}
      </PosPressable>
      <SyncDialog desk={desk} shown={shown} visible={isOpen} onClose={close} />
    </>
  );
}

const receiptsHere = () => hubService.getHubDeps()?.receipts ?? null;

const TINTS = { ok: 'syncOk', offline: 'syncQueued', working: 'syncQueued', stuck: 'syncOffline' } as const;

const GLYPHS: Record<SyncState, IconName> = {
  ok: 'cloud-check',
  offline: 'cloud-off',
  working: 'cloud-upload',
  stuck: 'cloud-alert',
};

function glyphOf(state: SyncState, { status, link }: SyncDeskState): IconName {
  return state === 'stuck' && isOutOfReach(status, link) ? 'cloud-off' : GLYPHS[state];
}

const BUBBLE_DP = 18;
const DOT_DP = 10;

const styles = StyleSheet.create({
  button: {
    width: APP_BAR_BUTTON_DP,
    height: APP_BAR_BUTTON_DP,
    borderRadius: floatRadius.button,
    alignItems: 'center',
    justifyContent: 'center',
  },
  stuck: { backgroundColor: colors.alertWash },
  bubble: {
    position: 'absolute',
    top: 0,
    right: 0,
    minWidth: BUBBLE_DP,
    height: BUBBLE_DP,
    paddingHorizontal: spacing.xs,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.full,
    backgroundColor: colors.syncQueued,
  },
  count: { fontSize: fontSize.overline, lineHeight: line(fontSize.overline) },
  dot: {
    position: 'absolute',
    right: spacing.xs,
    bottom: spacing.xs,
    width: DOT_DP,
    height: DOT_DP,
    borderRadius: radius.full,
    borderWidth: stroke.thick,
    borderColor: colors.surface,
    backgroundColor: colors.primary,
  },
});
