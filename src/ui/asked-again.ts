/**
 * A question keeps what it showed. On an answer this tells what it would show by now: whoever has said yes to something else
 * is asked again. Null when the answer counts.
 */
export const askedAgain = <Facts>(shown: Facts, now: Facts): Facts | null =>
  JSON.stringify(shown) === JSON.stringify(now) ? null : now;
