import type { ReactNode } from 'react';
import { Stack } from '../layout/stack';
import { PosText, type PosTextProps } from '../text/pos-text';

export interface FieldProps extends Pick<PosTextProps, 'tone' | 'weight'> {
  label: string;
  children: ReactNode;
}

/** A control with its caption over it. */
export const Field = ({ label, children, ...caption }: FieldProps) => (
  <Stack gap="xs">
    <PosText variant="caption" {...caption}>
      {label}
    </PosText>
    {children}
  </Stack>
);
