import { startTransition, useEffect, useState, type ReactNode } from 'react';

/** Time for the page to come up on the screen. */
const PAGE_MS = 50;

let isPageDrawn = false;

/** What whoever starts the till can do without until the first page is there to be touched. */
export function AfterFirstPage({ children }: { children: ReactNode }) {
  const [isShown, setShown] = useState(isPageDrawn);
  useEffect(() => {
    const timer = setTimeout(() => {
      isPageDrawn = true;
      startTransition(() => setShown(true));
    }, PAGE_MS);
    return () => clearTimeout(timer);
  }, []);
  return isShown && children;
}
