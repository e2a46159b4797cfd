import { StyleSheet, View, type ViewProps } from 'react-native';
import { spacing } from '../theme';

export type StackProps = ViewProps & { gap?: keyof typeof spacing };

export const GAPS = StyleSheet.create({
  xs: { gap: spacing.xs },
  sm: { gap: spacing.sm },
  md: { gap: spacing.md },
  lg: { gap: spacing.lg },
});

/** Things below each other. */
export const Stack = ({ gap = 'sm', style, ...view }: StackProps) => <View {...view} style={[GAPS[gap], style]} />;
