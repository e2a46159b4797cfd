import type { BlockPosition } from './time-grid';

/** Works at the same time share the width of their day: the column of one, and how many there are. */
interface LanePlacement {
  lane: number;
  lanes: number;
}

/** For blocks in the order of their tops. Those that only touch don't share. */
export function assignLanes(blocks: readonly BlockPosition[]): LanePlacement[] {
  // Where each lane of the blocks that overlap is free again.
  let lanes: number[] = [];
  const placed = blocks.map(({ top, height }) => {
    if (lanes.every((end) => end <= top)) lanes = [];
    const free = lanes.findIndex((end) => end <= top);
    const lane = free === -1 ? lanes.length : free;
    lanes[lane] = top + height;
    return { lane, group: lanes };
  });
  return placed.map(({ lane, group }) => ({ lane, lanes: group.length }));
}
