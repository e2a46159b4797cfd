import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { Tile } from '../../../ui/kit/controls/tile';
import { Row } from '../../../ui/kit/layout/row';
import { Panel } from '../../../ui/kit/surfaces/panel';
import { PosText } from '../../../ui/kit/text/pos-text';
import { MIN_TARGET_DP } from '../../../ui/kit/sizes';
import { spacing } from '../../../ui/kit/theme';

interface ChoiceSectionProps {
  title: string;
  summary: string;
  /** Absent where there is nothing to change. */
  open?: boolean;
  onToggle?: () => void;
  /** Stands beside the title. */
  action?: ReactNode;
  children?: ReactNode;
}

/** One of the things to choose: what is chosen, and behind "Cambia" what else there is. */
export function ChoiceSection({ title, summary, open = false, onToggle, action, children }: ChoiceSectionProps) {
  return (
    <Panel style={styles.section}>
      <View style={styles.head}>
        <View style={styles.texts}>
          <PosText variant="caption" tone="muted">
            {title}
          </PosText>
          <PosText weight="medium">{summary}</PosText>
        </View>
        {action}
        {onToggle && <PosButton label={open ? 'Chiudi' : 'Cambia'} variant="soft" color="neutral" onPress={onToggle} />}
      </View>
      {open && <Row wrap>{children}</Row>}
    </Panel>
  );
}

interface ChoiceTileProps {
  label: string;
  caption?: string | null;
  selected: boolean;
  disabledReason?: string | null;
  onPress: () => void;
}

export function ChoiceTile({ label, caption, selected, disabledReason, onPress }: ChoiceTileProps) {
  return (
    <Tile
      shape="pill"
      tone={selected ? 'primary' : 'neutral'}
      selected={selected}
      disabledReason={disabledReason}
      onPress={onPress}
      style={styles.tile}
    >
      <PosText weight="medium" tone={disabledReason == null ? 'default' : 'disabled'} style={styles.centred}>
        {label}
      </PosText>
      {caption ? (
        <PosText variant="caption" tone="muted" style={styles.centred}>
          {caption}
        </PosText>
      ) : null}
    </Tile>
  );
}

const styles = StyleSheet.create({
  section: { gap: spacing.md },
  head: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm, minHeight: MIN_TARGET_DP },
  texts: { flex: 1 },
  tile: { maxWidth: '100%', paddingHorizontal: spacing.lg },
  centred: { textAlign: 'center' },
});
