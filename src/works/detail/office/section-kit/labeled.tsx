import type { ReactNode } from 'react';
import { View } from 'react-native';
import { PosText } from '../../../../ui/kit/text/pos-text';

export function Labeled({ label, children }: { label: string; children: ReactNode }) {
  return (
    <View>
      <PosText variant="caption" tone="muted" weight="medium">
        {label}
      </PosText>
      {children}
    </View>
  );
}
