import type { ReactNode } from 'react';
import { PosButton } from '../../ui/kit/controls/pos-button';
import type { PosDialogProps } from '../../ui/kit/surfaces/pos-dialog';

type Frame = 'actions' | 'cancel' | 'compact' | 'icon' | 'onDismiss' | 'text' | 'width';

/** What the checkout's window shows and offers. */
export type Stage = Pick<PosDialogProps, Frame> & { title?: string; body: ReactNode };

export const wayOut = (label: string, onPress: () => void) => (
  <PosButton label={label} variant="outlined" color="neutral" onPress={onPress} />
);
