declare const idOf: unique symbol;

/** Both are plain text on the wire, and a swapped pair would let somebody in: only the right one compiles. */
export type LocationId = string & { readonly [idOf]: 'location' };
export type UserId = string & { readonly [idOf]: 'user' };

export const asLocationId = (id: string) => id as LocationId;
export const asUserId = (id: string) => id as UserId;
