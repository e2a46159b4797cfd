// What Android's engine lacks of the language, for all that is loaded after this. The linter knows what else it lacks.
if (!('toSorted' in Array.prototype)) {
  Object.defineProperty(Array.prototype, 'toSorted', {
    configurable: true,
    writable: true,
    value: function toSorted<One>(this: One[], compare?: (one: One, other: One) => number): One[] {
      return [...this].sort(compare);
    },
  });
}

export {};
