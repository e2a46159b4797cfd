import { expect, it } from 'vitest';
import { catalogFingerprint } from './fingerprint';

// Fingerprints lie in the files of the tills: another text would make each of them download once for nothing.
it.each([
  { parts: [], fingerprint: '811c9dc51000193:0' },
  { parts: [null], fingerprint: '1b7c3761d29851c7:5' },
  { parts: ['ab', 'c'], fingerprint: '9870203dca8f5b03:9' },
  { parts: ['a', 'bc'], fingerprint: '1c5d5837bc2c4f6f:9' },
])('the fingerprint of $parts is $fingerprint', ({ parts, fingerprint }) => {
  expect(catalogFingerprint(parts)).toBe(fingerprint);
});
