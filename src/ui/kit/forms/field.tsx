import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { Row } from '../layout/row';
import { Stack, type StackProps } from '../layout/stack';
import { PosText, type PosTextProps } from '../text/pos-text';

export interface FieldProps extends Pick<PosTextProps, 'numberOfLines' | 'tone' | 'weight'>, Pick<StackProps, 'style'> {
  label: string;
  /** Stands at the other end of the caption. */
  aside?: ReactNode;
  children: ReactNode;
}

/** A control with its caption over it. */
export function Field({ label, aside, style, children, ...look }: FieldProps) {
  const caption = (
    <PosText variant="caption" {...look}>
      {label}
    </PosText>
  );
  return (
    <Stack gap="xs" style={style}>
      {aside ? (
        <Row center style={styles.spread}>
          {caption}
          {aside}
        </Row>
      ) : (
        caption
      )}
      {children}
    </Stack>
  );
}

const styles = StyleSheet.create({ spread: { justifyContent: 'space-between' } });
