import { ActivityIndicator, StyleSheet, View } from 'react-native';
import type { IconName } from '../../../ui/kit/text/icon-glyphs';
import { PosIcon, type PosIconTone } from '../../../ui/kit/text/pos-icon';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors, shape, spacing } from '../../../ui/kit/theme';
import type { UpdateAudience } from '../app-at-work';
import type { UpdateDialogModel } from '../update-decision';
import { statusNotice } from './status-notice';

type Status = UpdateDialogModel['status'];

/** A status without an icon is still under way. */
const ICONS: Partial<Record<Status['kind'], { name: IconName; tone: PosIconTone }>> = {
  sent: { name: 'check', tone: 'success' },
  offline: { name: 'wifi-off', tone: 'warning' },
  failed: { name: 'triangle-alert', tone: 'warning' },
  'reload-failed': { name: 'triangle-alert', tone: 'warning' },
};

export function StatusBox({ status, audience }: { status: Status; audience: UpdateAudience }) {
  const notice = statusNotice(status, audience);
  if (!notice) return null;
  const icon = ICONS[status.kind];
  const isTrouble = icon?.tone === 'warning';
  return (
    <View role="status" style={[styles.box, isTrouble && styles.trouble]}>
      {icon ? <PosIcon {...icon} size="title" /> : <ActivityIndicator color={colors.primary} />}
      <View style={styles.texts}>
        <PosText weight="medium" tone={isTrouble ? 'warning' : 'default'}>
          {notice.title}
        </PosText>
        {notice.hint && (
          <PosText variant="caption" tone={isTrouble ? 'warning' : 'muted'}>
            {notice.hint}
          </PosText>
        )}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  box: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    padding: spacing.md,
    borderRadius: shape.tile,
    backgroundColor: colors.surfaceSoft,
  },
  trouble: { backgroundColor: colors.warningSoft },
  texts: { flex: 1 },
});
