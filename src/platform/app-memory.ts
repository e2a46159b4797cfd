/** What an app remembers until it ends. */
export type AppMemory = Map<object, unknown>;

let current: AppMemory = new Map();

/** A process is one app, except where it plays a whole house: there each app gets its own before it goes on. */
export const rememberIn = (memory: AppMemory): void => void (current = memory);

/** Something that each app has one of. Answers how to get at it. */
export function onePerApp<Thing>(make: () => Thing): () => Thing {
  return () => {
    let thing = current.get(make) as Thing | undefined;
    if (thing === undefined) current.set(make, (thing = make()));
    return thing;
  };
}
