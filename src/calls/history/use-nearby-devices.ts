import { useCallback, useEffect, useRef, useState } from 'react';
import type { FoundDevice, HandsFree, NearbyDevice } from '../../platform/hands-free/hands-free';
import { log } from '../../platform/log';
import { askForPermissions } from '../link/keep-linked';
import { mergeDiscoveredDevice } from './merge-discovered-device';

const NO_PERMISSION = 'Servono i permessi Bluetooth per cercare un telefono.';
const NOT_PAIRED = 'Accoppiamento non riuscito: riprova dalle impostazioni Bluetooth.';

/** The devices around the till, for as long as somebody looks for their phone among them. */
export function useNearbyDevices(phones: HandsFree) {
  /** Null until the till has told. */
  const [paired, setPaired] = useState<readonly NearbyDevice[] | null>(null);
  /** Null before anybody has searched. */
  const [found, setFound] = useState<readonly FoundDevice[] | null>(null);
  const [searching, setSearching] = useState(false);
  const [error, setError] = useState<string | null>(null);
  const isGone = useRef(false);

  useEffect(() => {
    isGone.current = false;
    // Newer devices don't even name those that they are paired with.
    void askForPermissions(phones)
      .then((allowed) => {
        if (!allowed) setError(NO_PERMISSION);
        return allowed ? phones.listPaired() : [];
      })
      .catch((failure: unknown) => {
        log.error('chiamate: elenco abbinati non letto', failure);
        return [];
      })
      .then(setPaired);
    return () => {
      isGone.current = true;
      void phones.stopSearch().catch(() => {});
    };
  }, [phones]);

  const search = useCallback(async () => {
    setSearching(true);
    setError(null);
    try {
      if (!(await askForPermissions(phones, true))) return setError(NO_PERMISSION);
      if (isGone.current) return;
      setFound((list) => list ?? []);
      await phones.search((device) => setFound((list) => mergeDiscoveredDevice(list ?? [], device)));
    } catch (failure) {
      log.error('chiamate: ricerca non avviata', failure);
      setError('Ricerca non avviata: riprova.');
    } finally {
      setSearching(false);
    }
  }, [phones]);

  /** Answers whether the till may link to the device, and somebody still wants it. */
  const pair = useCallback(
    async ({ address }: NearbyDevice): Promise<boolean> => {
      const isPaired = await phones.pair(address).catch((failure: unknown) => {
        log.error('chiamate: accoppiamento fallito', failure);
        return false;
      });
      if (!isPaired) setError(NOT_PAIRED);
      return isPaired && !isGone.current;
    },
    [phones],
  );

  return { paired, found, searching, error, search, pair };
}
