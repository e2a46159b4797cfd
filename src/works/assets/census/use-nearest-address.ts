import { useEffect, useState } from 'react';
import { executeGraphql } from '../../../api/execute-graphql';
import { PosNearestCustomerAddressesDocument } from '../../../api/operations/works/assets';
import { log } from '../../../platform/log';
import { currentFix } from '../../../platform/position';
import type { GeoFix } from '../../../platform/position/position';
import { useRemoteQuery } from '../../../ui/remote/use-remote-query';
import { hereNowAvailable, nearestAddressOf, type NearestAddress } from './census';

const FIX_MS = 8000;

interface Here {
  /** Undefined while it is being looked for. */
  fix: GeoFix | null | undefined;
  nearest: NearestAddress | null;
}

/** Where the device is, and which customer is closest to it. */
export function useNearestAddress(locationId: string, online: boolean): Here {
  const [fix, setFix] = useState<GeoFix | null>();
  useEffect(() => {
    let isShown = true;
    void currentFix(FIX_MS).then((found) => isShown && setFix(found));
    return () => {
      isShown = false;
    };
  }, []);

  const place = hereNowAvailable(fix, online) && { latitude: fix.latitude, longitude: fix.longitude };
  const question = place && { locationId, ...place, limit: 1 };
  const { state } = useRemoteQuery(question ? JSON.stringify(question) : null, async () => {
    if (!question) return null;
    try {
      const { nearestCustomerAddresses } = await executeGraphql(PosNearestCustomerAddressesDocument, question);
      const [first] = nearestCustomerAddresses;
      return first ? nearestAddressOf(first) : null;
    } catch (error) {
      log.warn('censimento: indirizzi vicini non letti', error);
      return null;
    }
  });
  return { fix, nearest: state.status === 'ready' ? state.data : null };
}
