import { useEffect, useState, type ComponentType } from 'react';
import type { CodeFormat } from '../../platform/camera/camera';
import { log } from '../../platform/log';
import type { WantedCodes } from './code-handler';

export interface ScannerDialogProps extends WantedCodes {
  onDismiss(): void;
  /** Stands over the picture. */
  hint?: string;
  title?: string;
  /** What the camera reads; QR codes alone when absent. */
  formats?: readonly CodeFormat[];
}

export interface InvoicingQrScannerProps extends ScannerDialogProps {
  /** Each opening starts afresh. Closing is the owner's affair, whatever was read. */
  visible: boolean;
}

let loaded: ComponentType<ScannerDialogProps> | null = null;

/** The till starts without the camera's code. */
async function loadScanner(): Promise<ComponentType<ScannerDialogProps>> {
  const [{ ScannerDialog }, { warmUpCamera }] = await Promise.all([
    import('./scanner-dialog'),
    import('../../ui/camera/camera-devices'),
  ]);
  warmUpCamera();
  return (loaded = ScannerDialog);
}

/** Reads codes with the camera, for every place that wants one. */
export function InvoicingQrScanner({ visible, ...scanner }: InvoicingQrScannerProps) {
  const [Dialog, setDialog] = useState(() => loaded);
  useEffect(() => {
    let isShown = true;
    loadScanner()
      .then((dialog) => isShown && setDialog(() => dialog))
      .catch((error) => log.error('fotocamera: scanner non caricato', error));
    return () => {
      isShown = false;
    };
    // A load that failed is tried again by whoever opens the scanner.
  }, [visible]);
  return visible && Dialog ? <Dialog {...scanner} /> : null;
}
