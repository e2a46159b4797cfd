import { camera } from '../../platform/camera';
import type { CameraFacing } from '../../platform/camera/camera';

type Cameras = readonly CameraFacing[];

let known: Promise<Cameras> | null = null;

/** The cameras of this device, best first. They are looked for once: on some devices that takes a second. */
export const deviceFactory = (): Promise<Cameras> => (known ??= camera.findCameras());

/** Has the answer ready for whoever opens the scanner. */
export function warmUpCamera(): void {
  void hasCamera();
}

/** A search that failed is forgotten, so that the next one starts anew. */
export async function hasCamera(): Promise<boolean> {
  const asked = deviceFactory();
  try {
    return (await asked).length > 0;
  } catch {
    if (known === asked) known = null;
    return false;
  }
}
