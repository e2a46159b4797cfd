import type { HubDeps } from '../hub-deps';
import { readHubRealtime } from './hub-realtime';
import { publishHubStatus } from './hub-status';

const HUB_STATUS_HEARTBEAT_MS = 10_000;
const HUB_STATUS_IDLE_MS = 60_000;

interface Heard {
  onPublished(): void;
  onError(error: unknown): void;
}

/** Tells the cloud again and again how the hub is, more often while somebody watches. Answers what ends it. */
export function startStatusHeartbeat(hub: HubDeps, { onPublished, onError }: Heard): () => void {
  let silentMs = 0;
  const beat = async () => {
    silentMs += HUB_STATUS_HEARTBEAT_MS;
    try {
      if (silentMs < HUB_STATUS_IDLE_MS && !readHubRealtime(hub.db)) return;
      silentMs = 0;
      await publishHubStatus(hub);
      onPublished();
    } catch (error) {
      onError(error);
    }
  };
  const timer = setInterval(() => void beat(), HUB_STATUS_HEARTBEAT_MS);
  return () => clearInterval(timer);
}
