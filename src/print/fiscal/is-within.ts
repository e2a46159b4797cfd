/** Whether less than `ms` has passed. A clock that was set back proves nothing, so nobody waits for it to catch up. */
export const isWithin = (ms: number, since: number, now: number): boolean => now >= since && now - since < ms;
