import { useEffect, useImperativeHandle, useRef } from 'react';
import SignatureSheet from 'signature_pad';
import { fitStrokes } from './fit-strokes';
import type { SignaturePadProps } from './signature-pad';

/** A sheet to sign on with a finger, a pen or the mouse. */
export function SignaturePad({ ref, description, onRead, onEmpty }: SignaturePadProps) {
  const canvas = useRef<HTMLCanvasElement>(null);
  const sheet = useRef<SignatureSheet>(null);
  useEffect(() => {
    const drawn = new SignatureSheet(canvas.current!);
    sheet.current = drawn;
    const observer = new ResizeObserver(() => fit(canvas.current!, drawn));
    observer.observe(canvas.current!);
    return () => {
      observer.disconnect();
      drawn.off();
    };
  }, []);
  useImperativeHandle(ref, () => ({
    clear: () => sheet.current?.clear(),
    read() {
      if (!sheet.current || sheet.current.isEmpty()) onEmpty();
      else onRead(sheet.current.toDataURL('image/png'));
    },
  }));
  return (
    <div style={{ flex: 1, minHeight: 0, display: 'flex', flexDirection: 'column' }}>
      <canvas
        ref={canvas}
        aria-label={description}
        style={{ flex: 1, minHeight: 0, width: '100%', touchAction: 'none' }}
      />
      <p style={{ margin: 8, textAlign: 'center', color: '#637381', font: '13px sans-serif' }}>{description}</p>
    </div>
  );
}

/** A canvas that changes its size is wiped: what was drawn is drawn again, all of it. */
function fit(canvas: HTMLCanvasElement, sheet: SignatureSheet): void {
  const strokes = sheet.toData();
  const scale = Math.max(window.devicePixelRatio, 1);
  canvas.width = canvas.offsetWidth * scale;
  canvas.height = canvas.offsetHeight * scale;
  canvas.getContext('2d')?.scale(scale, scale);
  sheet.fromData(fitStrokes(strokes, canvas.offsetWidth, canvas.offsetHeight) ?? strokes);
}
