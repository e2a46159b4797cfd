import type { Camera, CameraPreviewProps } from './camera';

export const camera: Camera = {
  findCameras: async () => [],
  requestPermission: async () => false,
  openSettings: null,
};

export const CameraPreview = (_preview: CameraPreviewProps) => null;
