import { useEffect, useState } from 'react';
import { deviceFactory } from '../../../customers/scanner/camera-devices';
import { camera } from '../../../platform/camera';
import type { CameraFacing } from '../../../platform/camera/camera';
import { log } from '../../../platform/log';

export type CameraProblem = 'asking' | 'denied' | 'searching' | 'none' | 'failed';

type ScannerCameraState = { facing: CameraFacing } | { problem: CameraProblem };

/** The camera that reads labels, or what is in its way; and how to say that it shows nothing. */
export function useScannerCamera(): [state: ScannerCameraState, onFailed: (error: unknown) => void] {
  const [state, setState] = useState<ScannerCameraState>({ problem: 'asking' });
  useEffect(() => {
    let isShown = true;
    async function open(): Promise<void> {
      const granted = await isAllowed();
      if (isShown) setState({ problem: granted ? 'searching' : 'denied' });
      const facing = granted && (await bestCamera());
      if (isShown && granted) setState(facing ? { facing } : { problem: 'none' });
    }
    void open();
    return () => {
      isShown = false;
    };
  }, []);
  return [
    state,
    (error) => {
      log.error('beni: fotocamera non avviata', error);
      setState({ problem: 'failed' });
    },
  ];
}

async function isAllowed(): Promise<boolean> {
  try {
    return await camera.requestPermission();
  } catch (error) {
    log.error('beni: permesso della fotocamera non chiesto', error);
    return false;
  }
}

async function bestCamera(): Promise<CameraFacing | undefined> {
  try {
    return (await deviceFactory())[0];
  } catch (error) {
    log.error('beni: elenco delle fotocamere non letto', error);
    return undefined;
  }
}
