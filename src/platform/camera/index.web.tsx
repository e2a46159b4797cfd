import { prepareZXingModule } from 'barcode-detector/ponyfill';
import { useEffect } from 'react';
import readerWasm from 'zxing-wasm/reader/zxing_reader.wasm';
import { askCameraPermission } from './ask-permission';
import type { Camera, CameraFacing, CameraPreviewProps } from './camera';
import { CameraPreview as Preview } from './camera-preview';

/** Where a browser has no reader of its own, one would be fetched from a public address: the page brings it along. */
const BUNDLED = { locateFile: () => new URL(readerWasm, window.location.href).href };

async function prepareReader(): Promise<void> {
  if ('BarcodeDetector' in window) return;
  await prepareZXingModule({ overrides: BUNDLED, fireImmediately: true });
}

async function findCameras(): Promise<readonly CameraFacing[]> {
  const devices = (await navigator.mediaDevices?.enumerateDevices()) ?? [];
  // Before the permission a page isn't told where they look, and takes whichever comes closest.
  return devices.some(({ kind }) => kind === 'videoinput') ? ['back'] : [];
}

export const camera: Camera = {
  findCameras,
  // A browser without a camera would say no without having asked anybody.
  requestPermission: async () => (await findCameras()).length === 0 || askCameraPermission(),
  openSettings: null,
};

export function CameraPreview(preview: CameraPreviewProps) {
  const { formats = [], onReadingFailed } = preview;
  const reads = formats.length > 0;
  useEffect(() => {
    if (reads) prepareReader().catch(onReadingFailed);
    // oxlint-disable-next-line react/exhaustive-deps -- the reader is prepared once
  }, [reads]);
  return <Preview {...preview} />;
}
