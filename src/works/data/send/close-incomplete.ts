import { isRecord } from '../../../domain/json';
import { WORK_CLOSE_INCOMPLETE_RULE } from './work-rule-of';

// What is missing to close a work travels to the list of stuck gestures in the command's last error.

const MARKER = 'missing=';

export function closeIncompleteReason(details: unknown): string {
  const missing = isRecord(details) && Array.isArray(details.missing) ? details.missing : [];
  const keys = missing.filter((key) => typeof key === 'string' && /^[a-z_]+$/.test(key));
  return `${WORK_CLOSE_INCOMPLETE_RULE}: ${MARKER}${keys.join(',')}`;
}

export function closeIncompleteMissing(lastError: string | null): string[] {
  const start = lastError?.indexOf(MARKER) ?? -1;
  return start === -1
    ? []
    : lastError!
        .slice(start + MARKER.length)
        .split(',')
        .filter(Boolean);
}
