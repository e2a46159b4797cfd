import { CameraView, type BarcodeType } from 'expo-camera';
import { useImperativeHandle, useLayoutEffect, useRef, useState } from 'react';
import type { CameraPreviewProps, CodeFormat } from './camera';

const BARCODE_TYPES: Record<CodeFormat, BarcodeType> = { 'qr-code': 'qr', 'code-128': 'code128', 'code-39': 'code39' };

/** What the camera sees. */
export function CameraPreview({ ref, facing, formats = [], onCode, onFailed, style }: CameraPreviewProps) {
  const view = useRef<CameraView>(null);
  // The browser's reader goes on calling what it was first given.
  const latest = useRef(onCode);
  useLayoutEffect(() => {
    latest.current = onCode;
  });
  const [settings] = useState(() => ({ barcodeTypes: formats.map((format) => BARCODE_TYPES[format]) }));
  useImperativeHandle(ref, () => ({
    async takePhoto() {
      const photo = await view.current?.takePictureAsync({ imageType: 'jpg' });
      if (!photo) throw new Error('The camera took no photo');
      return photo.uri;
    },
  }));
  return (
    <CameraView
      ref={view}
      facing={facing}
      barcodeScannerSettings={settings}
      onBarcodeScanned={formats.length > 0 ? ({ raw, data }) => latest.current?.(raw || data) : undefined}
      onMountError={onFailed}
      style={style}
    />
  );
}
