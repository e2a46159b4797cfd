import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import type { RemoteWork } from '../../../../api/operations/works/works';
import { PosButton } from '../../../../ui/kit/controls/pos-button';
import { Panel } from '../../../../ui/kit/surfaces/panel';
import type { IconName } from '../../../../ui/kit/text/icon-glyphs';
import { PosIcon } from '../../../../ui/kit/text/pos-icon';
import { PosText } from '../../../../ui/kit/text/pos-text';
import { colors, shape, spacing } from '../../../../ui/kit/theme';
import { fiveWCells } from './five-w-cells';

interface FiveWProps {
  work: RemoteWork;
  customerName: string | null;
  timeZone: string;
  wide: boolean;
  onNavigate: (addressLine: string) => void;
  isTask?: boolean;
}

/** Tells a work at a glance. */
export function FiveW({ work, customerName, timeZone, wide, onNavigate, isTask = false }: FiveWProps) {
  return (
    <Panel style={[styles.card, wide && styles.wide]}>
      {fiveWCells({ work, customerName, timeZone, isTask }).map(({ word, icon, text, captions, destination }) => (
        <W key={word} word={word} icon={icon} wide={wide}>
          <PosText weight="bold">{text}</PosText>
          {captions.map((caption) => (
            <PosText key={caption} variant="caption" tone="muted">
              {caption}
            </PosText>
          ))}
          {destination && (
            <PosButton
              label="Naviga"
              leadingIcon="navigation"
              variant="outlined"
              color="neutral"
              onPress={() => onNavigate(destination)}
              style={styles.navigate}
            />
          )}
        </W>
      ))}
    </Panel>
  );
}

interface WProps {
  word: string;
  icon: IconName;
  wide: boolean;
  children: ReactNode;
}

function W({ word, icon, wide, children }: WProps) {
  return (
    <View style={[styles.cell, wide && styles.share]}>
      <View style={styles.icon}>
        <PosIcon name={icon} tone="primary" size="title" />
      </View>
      <View style={styles.content}>
        <PosText variant="caption" tone="muted" weight="bold">
          {word}
        </PosText>
        {children}
      </View>
    </View>
  );
}

const ICON_DP = 36;

const styles = StyleSheet.create({
  card: { gap: spacing.md, borderRadius: shape.card, borderColor: colors.hairline },
  wide: { flexDirection: 'row' },
  cell: { flexDirection: 'row', gap: spacing.sm },
  share: { flex: 1 },
  icon: {
    width: ICON_DP,
    height: ICON_DP,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: shape.field,
    backgroundColor: colors.primaryWash,
  },
  content: { flex: 1 },
  navigate: { alignSelf: 'flex-start', marginTop: spacing.xs },
});
