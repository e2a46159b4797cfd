import { useEffect, useRef, useState } from 'react';
import { camera } from '../../platform/camera';
import type { CameraFacing } from '../../platform/camera/camera';
import { deviceFactory } from './camera-devices';

export type CameraProblem = 'asking' | 'denied' | 'searching' | 'none' | 'failed';

/** What stands in place of the picture, wherever one is taken. */
export const CAMERA_TEXTS = {
  asking: 'Sto chiedendo il permesso di usare la fotocamera…',
  searching: 'Sto cercando la fotocamera…',
  failed: 'La fotocamera non si è avviata: chiudi e riprova.',
} satisfies Partial<Record<CameraProblem, string>>;

export type CameraFailure =
  | 'elenco delle fotocamere non letto'
  | 'fotocamera non avviata'
  | 'lettura del QR non riuscita'
  | 'permesso della fotocamera non chiesto';

type FoundCamera = { problem: null; facing: CameraFacing } | { problem: CameraProblem; facing: null };

type OpenCamera = FoundCamera & {
  /** For the preview. */
  onFailed(error: unknown): void;
  onReadingFailed(error: unknown): void;
};

/** The camera to show, or what is in its way. `note` writes down what fails, and must stay the same. */
export function useCamera(note: (failure: CameraFailure, error: unknown) => void): OpenCamera {
  const [isAllowed, setAllowed] = useState<boolean | null>(null);
  const [facing, setFacing] = useState<CameraFacing | 'none' | null>(null);
  const [hasFailed, setFailed] = useState(false);
  const isReadingNoted = useRef(false);
  useEffect(() => {
    let isShown = true;
    async function learn<Answer>(
      question: Promise<Answer>,
      set: (answer: Answer) => void,
      failure: CameraFailure,
      otherwise: Answer,
    ): Promise<void> {
      const answer = await question.catch((error: unknown) => {
        note(failure, error);
        return otherwise;
      });
      if (isShown) set(answer);
    }
    const best = deviceFactory().then(([first]) => first ?? 'none');
    void learn(best, setFacing, 'elenco delle fotocamere non letto', 'none');
    void learn(camera.requestPermission(), setAllowed, 'permesso della fotocamera non chiesto', false);
    return () => {
      isShown = false;
    };
  }, [note]);

  function found(): FoundCamera {
    const without = (problem: CameraProblem) => ({ problem, facing: null });
    if (isAllowed !== true) return without(isAllowed === null ? 'asking' : 'denied');
    if (facing === null) return without('searching');
    if (facing === 'none') return without('none');
    return hasFailed ? without('failed') : { problem: null, facing };
  }
  return {
    ...found(),
    onFailed(error) {
      note('fotocamera non avviata', error);
      setFailed(true);
    },
    onReadingFailed(error) {
      if (!isReadingNoted.current) note('lettura del QR non riuscita', error);
      isReadingNoted.current = true;
    },
  };
}
