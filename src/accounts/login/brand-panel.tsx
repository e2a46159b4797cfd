import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Stack } from '../../ui/kit/layout/stack';
import {
  AUTH_BRAND_MARK_DP,
  AUTH_BRAND_PANEL_DP,
  AUTH_BRAND_PANEL_PADDING_DP,
  AUTH_FORM_WIDTH_DP,
  MIN_TARGET_DP,
} from '../../ui/kit/sizes';
import { BrandMark } from '../../ui/kit/surfaces/brand-mark';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, fontSize, line, spacing } from '../../ui/kit/theme';

export interface AuthBrandPanelProps {
  headline: string;
  text: string;
  footer?: ReactNode;
}

/** The dark side of the pages on the way in. */
export function AuthBrandPanel({ headline, text, footer }: AuthBrandPanelProps) {
  return (
    <View style={styles.panel}>
      <BrandRow />
      <Stack gap="md">
        <PosText tone="onAccent" weight="bold" style={styles.headline}>
          {headline}
        </PosText>
        <PosText tone="onInkMuted" style={styles.text}>
          {text}
        </PosText>
      </Stack>
      <View style={styles.footer}>{footer}</View>
    </View>
  );
}

export function BrandRow({ onLight = false }: { onLight?: boolean }) {
  return (
    <View style={styles.brand}>
      <BrandMark size={AUTH_BRAND_MARK_DP} />
      <PosText tone={onLight ? 'default' : 'onAccent'} weight="medium" style={styles.product}>
        Brimel
      </PosText>
    </View>
  );
}

const TEXT_WIDTH_DP = AUTH_FORM_WIDTH_DP - MIN_TARGET_DP - spacing.lg - 2 * spacing.xs;

const styles = StyleSheet.create({
  panel: {
    width: AUTH_BRAND_PANEL_DP,
    justifyContent: 'space-between',
    padding: AUTH_BRAND_PANEL_PADDING_DP,
    backgroundColor: colors.ink,
  },
  headline: { fontSize: fontSize.hero, lineHeight: line(fontSize.hero) },
  text: { maxWidth: TEXT_WIDTH_DP },
  footer: { alignItems: 'flex-start' },
  brand: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  product: { fontSize: fontSize.dialogTitle, lineHeight: line(fontSize.dialogTitle) },
});
