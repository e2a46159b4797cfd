import { StyleSheet, Text, type TextProps, type TextStyle } from 'react-native';
import { colors, fontSize, fontWeight, line } from '../theme';
import { scaledFontSize, useTextScale } from './text-scale';

export type PosTextVariant = 'body' | 'display' | 'title' | 'caption';
export type PosTextTone = keyof typeof TONES;
export type PosTextWeight = 'regular' | 'medium' | 'bold';

export type PosTextProps = TextProps & {
  variant?: PosTextVariant;
  tone?: PosTextTone;
  weight?: PosTextWeight;
};

const TONES = StyleSheet.create({
  default: { color: colors.text },
  muted: { color: colors.muted },
  primary: { color: colors.primaryStrong },
  danger: { color: colors.dangerStrong },
  info: { color: colors.infoStrong },
  onAccent: { color: colors.onAccent },
  success: { color: colors.successStrong },
  warning: { color: colors.warningDeep },
  disabled: { color: colors.settled },
  inkMuted: { color: colors.inkMuted },
  onInkSoft: { color: colors.onInkSoft },
  onInkMuted: { color: colors.onInkMuted },
});

const WEIGHTS = StyleSheet.create({
  regular: { fontWeight: fontWeight.regular },
  medium: { fontWeight: fontWeight.medium },
  bold: { fontWeight: fontWeight.bold },
});

const SCALED = new Map<number, Record<PosTextVariant, TextStyle>>();

function metricsAt(scale: number): Record<PosTextVariant, TextStyle> {
  let metrics = SCALED.get(scale);
  if (!metrics) {
    const sized = (size: number) => {
      const scaled = scaledFontSize(size, scale);
      return { fontSize: scaled, lineHeight: line(scaled), includeFontPadding: false, maxWidth: '100%' } as const;
    };
    metrics = StyleSheet.create({
      body: sized(fontSize.body),
      display: sized(fontSize.display),
      title: sized(fontSize.title),
      caption: sized(fontSize.caption),
    });
    SCALED.set(scale, metrics);
  }
  return metrics;
}

export function PosText({ variant = 'body', tone = 'default', weight = 'regular', style, ...text }: PosTextProps) {
  const metrics = metricsAt(useTextScale());
  return <Text {...text} style={[metrics[variant], TONES[tone], WEIGHTS[weight], style]} />;
}
