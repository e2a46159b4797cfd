import type { ReactNode } from 'react';
import { View, type StyleProp, type ViewProps, type ViewStyle } from 'react-native';

type PosVeilProps = {
  style?: StyleProp<ViewStyle>;
  onLayout?: ViewProps['onLayout'];
  children?: ReactNode;
};

/** The box behind a dialog or a sheet. It swallows what falls beside them. */
export function PosVeil({ children, ...box }: PosVeilProps) {
  return <View {...box}>{children}</View>;
}
