import { createContext, use, type ReactNode } from 'react';

const Scale = createContext(1);

/** Enlarges or shrinks every `PosText` beneath it. */
export function TextScale({ scale, children }: { scale: number; children: ReactNode }) {
  return <Scale value={scale}>{children}</Scale>;
}

export function useTextScale(): number {
  return use(Scale);
}

export function scaledFontSize(size: number, scale: number): number {
  return scale === 1 ? size : Math.round(size * scale);
}
