import { camera } from '../../platform/camera';
import type { CameraFacing } from '../../platform/camera/camera';

type Cameras = readonly CameraFacing[];

let known: Promise<Cameras> | null = null;

/**
 * The cameras of this device, best first. They are looked for once, for on some devices that takes a second; and again after
 * a search that failed.
 */
export const deviceFactory = (): Promise<Cameras> =>
  (known ??= camera.findCameras().catch((error: unknown) => {
    known = null;
    throw error;
  }));

export const hasCamera = (): Promise<boolean> =>
  deviceFactory().then(
    (cameras) => cameras.length > 0,
    () => false,
  );

/** Has the answer ready for whoever opens the scanner. */
export const warmUpCamera = (): void => void hasCamera();
