import { useEffect, useState } from 'react';
import { executeGraphql } from '../../../api/execute-graphql';
import type { InstantRange } from '../../../domain/works/times/days-in-zone';
import { fetchMyWorkSegments } from '../hours/fetch-my-work-segments';
import type { OwnSegment } from '../hours/own-segments';
import { useFieldOnline } from './use-field-online';

/** The technician's hours as the cloud last told them; null before it did. Without a network the last answer stays. */
export function useMyWorkSegments(locationId: string, window: InstantRange | null): OwnSegment[] | null {
  const isOnline = useFieldOnline();
  const [segments, setSegments] = useState<OwnSegment[] | null>(null);
  const { from, to } = window ?? {};
  useEffect(() => {
    if (!isOnline || !from || !to) return;
    let isWanted = true;
    void fetchMyWorkSegments(executeGraphql, locationId, { from, to }).then((answer) => {
      if (isWanted && answer) setSegments(answer);
    });
    return () => {
      isWanted = false;
    };
  }, [isOnline, locationId, from, to]);
  return segments;
}
