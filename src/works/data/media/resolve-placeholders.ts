import type { LocalDb } from '../../../store/local-db';
import { readFieldMedia } from '../store/field-media';
import { isMediaPlaceholder } from './placeholder';

export interface ResolvedVariables {
  variables: string;
  /** The media that were never uploaded; their placeholders still stand. */
  missing: string[];
}

/** Puts the keys of uploaded files where a command names them by placeholder. */
export function resolveMediaPlaceholders(db: LocalDb, variables: string): ResolvedVariables {
  const missing: string[] = [];
  const resolved: unknown = JSON.parse(variables, (_name, value: unknown) => {
    if (!isMediaPlaceholder(value)) return value;
    const key = readFieldMedia(db, value.$media)?.key;
    if (key) return key;
    missing.push(value.$media);
    return value;
  });
  return { variables: JSON.stringify(resolved), missing };
}

/**
 * Leaves the photos that somebody gave up out of the lists that name others too: an answer isn't lost with one of its
 * photos. Where nothing else would remain, the placeholders stay.
 */
export function withoutLostPhotos(variables: string): string {
  const kept: unknown = JSON.parse(variables, (_name, value: unknown) => {
    if (!Array.isArray(value)) return value;
    const remaining = value.filter((element) => !isMediaPlaceholder(element));
    return remaining.length > 0 ? remaining : value;
  });
  return JSON.stringify(kept);
}
