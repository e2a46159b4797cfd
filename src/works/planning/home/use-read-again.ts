import { useEffect, useRef } from 'react';

/** Reads again with each new token; what is shown stays until the answer. Nothing is read behind another tab. */
export function useReadAgain(token: number, refetch: () => Promise<void>, active = true): void {
  const lastToken = useRef(token);
  useEffect(() => {
    if (lastToken.current === token) return;
    lastToken.current = token;
    // Behind another tab there is no hurry: coming to the front reads anyway.
    if (active) void refetch();
  }, [token, active, refetch]);
}
