import type { SignaturePadProps } from './signature-pad';

export const SignaturePad = (_pad: SignaturePadProps) => null;
