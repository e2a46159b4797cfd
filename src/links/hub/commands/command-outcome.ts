import type { JsonObject } from '../../../domain/json';

export interface HubCommandOutcome {
  ok: boolean;
  /** Why not, in words. */
  error?: string;
  detail?: object;
}

export const done = (detail?: object): HubCommandOutcome => ({ ok: true, ...(detail && { detail }) });
export const refused = (error: string, detail?: object): HubCommandOutcome => ({
  ok: false,
  error,
  ...(detail && { detail }),
});

/** As the cloud hears it. */
export const buildCommandResultPayload = (
  commandId: string,
  type: string,
  { ok, error, detail }: HubCommandOutcome,
): JsonObject => ({ ...detail, commandId, type, ok, ...(error !== undefined && { error }) });
