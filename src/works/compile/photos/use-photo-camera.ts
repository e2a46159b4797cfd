import { useEffect, useState } from 'react';
import { camera } from '../../../platform/camera';
import type { CameraFacing } from '../../../platform/camera/camera';
import { log } from '../../../platform/log';

type PhotoCamera = { kind: 'searching' | 'denied' | 'none' } | { kind: 'ready'; facing: CameraFacing };

const failed = (error: unknown) => log.warn('foto: fotocamera non pronta', error);

/** The camera for pictures of the work, or what is in the way; and how to say that it shows nothing. */
export function usePhotoCamera(): [found: PhotoCamera, onFailed: (error: unknown) => void] {
  const [found, setFound] = useState<PhotoCamera>({ kind: 'searching' });
  useEffect(() => {
    let isShown = true;
    void findCamera().then((answer) => isShown && setFound(answer));
    return () => {
      isShown = false;
    };
  }, []);
  return [
    found,
    (error) => {
      failed(error);
      setFound({ kind: 'none' });
    },
  ];
}

async function findCamera(): Promise<PhotoCamera> {
  try {
    if (!(await camera.requestPermission())) return { kind: 'denied' };
  } catch (error) {
    failed(error);
    return { kind: 'denied' };
  }
  try {
    const [facing] = await camera.findCameras();
    return facing ? { kind: 'ready', facing } : { kind: 'none' };
  } catch (error) {
    failed(error);
    return { kind: 'none' };
  }
}
