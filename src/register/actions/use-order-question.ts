import { useState } from 'react';
import { resolveOrderId } from '../../store/orders/work-order';
import { useTill } from '../../ui/navigation/till';

interface Asked<Question> {
  orderId: string;
  question: Question;
}

/**
 * What the operator is being asked about the order in front, or null. Another order coming to the front takes it back;
 * a new name for the same order doesn't.
 */
export function useOrderQuestion<Question>(orderId: string): [Question | null, (question: Question | null) => void] {
  const { db } = useTill();
  const [asked, setAsked] = useState<Asked<Question> | null>(null);
  const isAbout = (about: string) => about === orderId || resolveOrderId(db, about) === orderId;
  const isStale = asked !== null && !isAbout(asked.orderId);
  if (isStale) setAsked(null);
  return [
    asked === null || isStale ? null : asked.question,
    (question) => setAsked(question === null ? null : { orderId, question }),
  ];
}
