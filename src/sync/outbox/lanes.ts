/** Field work has lanes of its own, told from those of orders, customers and payments by how the key begins. */
export const WORK_LANE_PREFIX = 'work:';
export const MEDIA_LANE_PREFIX = 'media:';
export const SCAN_LANE_PREFIX = 'scan:';

export const workLaneOf = (workId: string): string => WORK_LANE_PREFIX + workId;
export const mediaLaneOf = (mediaId: string): string => MEDIA_LANE_PREFIX + mediaId;
export const scanLaneOf = (scanId: string): string => SCAN_LANE_PREFIX + scanId;

export const isMediaLane = (lane: string | null): boolean => lane?.startsWith(MEDIA_LANE_PREFIX) ?? false;

export const isFieldLane = (lane: string | null): boolean =>
  lane !== null && [WORK_LANE_PREFIX, MEDIA_LANE_PREFIX, SCAN_LANE_PREFIX].some((prefix) => lane.startsWith(prefix));

export const workIdOfLane = (lane: string | null): string | null =>
  lane?.startsWith(WORK_LANE_PREFIX) ? lane.slice(WORK_LANE_PREFIX.length) : null;
