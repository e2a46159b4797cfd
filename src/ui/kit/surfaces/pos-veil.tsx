import type { ReactNode } from 'react';
import { View, type StyleProp, type ViewStyle } from 'react-native';

type PosVeilProps = {
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
};

/** The box behind a dialog or a sheet. It swallows what falls beside them. */
export function PosVeil({ style, children }: PosVeilProps) {
  return <View style={style}>{children}</View>;
}
