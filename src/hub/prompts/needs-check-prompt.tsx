import { useEffect } from 'react';
import { documentInDoubt } from '../../print/unsettled/document-in-doubt';
import { useObserved } from '../../ui/kit/observed';
import { NeedsCheckDialog } from '../needs-check/needs-check-dialog';

const close = () => documentInDoubt.set(null);

/** The question about a document, on whatever page somebody wants to answer it. */
export function NeedsCheckPrompt() {
  const doubt = useObserved(documentInDoubt);
  // The next session may be another till's.
  useEffect(() => close, []);
  return doubt && <NeedsCheckDialog key={doubt.entry.id} {...doubt} onClose={close} />;
}
