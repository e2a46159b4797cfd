import { useEffect, useLayoutEffect, useState } from 'react';
import { useObserved } from '../../../ui/kit/observed';
import { CardWork, type CardHost } from './card-work';

/** The work of one card, from its opening to its closing. */
export function useCardWork(host: CardHost) {
  const [work] = useState(() => new CardWork(host));
  useLayoutEffect(() => work.serve(host));
  useEffect(() => work.open(), [work]);
  return { work, ...useObserved(work.state) };
}
