import { useEffect, useState } from 'react';
import { log } from '../../platform/log';

/** Whether codes can be read here; false until that is known. */
export function useHasCamera(): boolean {
  const [found, setFound] = useState(false);
  useEffect(() => {
    let isShown = true;
    import('./camera-devices')
      .then(({ hasCamera }) => hasCamera())
      .then((answer) => isShown && setFound(answer))
      .catch((error) => log.warn('fotocamera: presenza non letta', error));
    return () => {
      isShown = false;
    };
  }, []);
  return found;
}
