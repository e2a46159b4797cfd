import { useEffect, useState } from 'react';
import { cardTxInFlight } from '../../card/card-tx-in-flight';
import type { LocalDb } from '../../store/local-db';
import { log } from '../../store/log';

const CARD_IN_FLIGHT_POLL_MS = 5000;

/** Whether a card was being charged when last looked; a failed look changes nothing. */
export function useCardInFlight(db: LocalDb): boolean {
  const [inFlight, setInFlight] = useState(false);
  useEffect(() => {
    const look = () => {
      try {
        setInFlight(cardTxInFlight(db));
      } catch (error) {
        log.error('aggiornamento: stato della carta non leggibile', error);
      }
    };
    look();
    const timer = setInterval(look, CARD_IN_FLIGHT_POLL_MS);
    return () => clearInterval(timer);
  }, [db]);
  return inFlight;
}
