import type { Ref } from 'react';

export interface SignaturePadProps {
  ref?: Ref<SignaturePadHandle>;
  /** Says on the sheet what it is for. */
  description: string;
  /** A PNG image as a base64 data address. */
  onRead: (image: string) => void;
  /** Nobody has drawn anything. */
  onEmpty: () => void;
}

export interface SignaturePadHandle {
  clear(): void;
  /** Answers through `onRead` or `onEmpty`; the drawing stays. */
  read(): void;
}
