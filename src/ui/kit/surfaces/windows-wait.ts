import { createContext, useContext, useState } from 'react';

/** True over whatever may open no window for now. */
export const WindowsWait = createContext(false);

/** Whether a window that is wanted shows: a new one waits its turn, one that stands already stays where it is. */
export function useWindowTurn(isWanted: boolean): boolean {
  const waits = useContext(WindowsWait);
  const [stands, setStands] = useState(false);
  const shows = isWanted && (stands || !waits);
  if (shows !== stands) setStands(shows);
  return shows;
}
