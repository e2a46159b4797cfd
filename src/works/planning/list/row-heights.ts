import { useMemo } from 'react';
import { useWindowDimensions } from 'react-native';
import { MIN_TARGET_DP } from '../../../ui/kit/sizes';
import { scaledFontSize, useTextScale } from '../../../ui/kit/text/text-scale';
import { fontSize, line, spacing, stroke } from '../../../ui/kit/theme';
import type { WorkListItem } from './list-items';
import { useHasTable } from './use-has-table';

export interface RowHeights {
  heightOf: (item: WorkListItem) => number;
  /** Where there is no room for a table, a title may take two. */
  titleLines: (title: string) => 1 | 2;
}

/** How wide a letter is beside its height, on average and a little more. */
const LETTER_WIDTH = 0.52;
const PILL_EDGES = 4;

/** A list of thousands has to know where each row stands before it is drawn. */
export function useRowHeights(): RowHeights {
  const hasTable = useHasTable();
  const scale = useTextScale();
  const { width, fontScale } = useWindowDimensions();
  return useMemo(() => {
    const body = scaledFontSize(fontSize.body, scale);
    const lineOf = (size: number) => Math.ceil(line(size) * fontScale);
    const [bodyLine, smallLine] = [lineOf(body), lineOf(scaledFontSize(fontSize.caption, scale))];
    const letters = (width - 2 * spacing.md) / (body * fontScale * LETTER_WIDTH);
    const titleLines = (title: string) => (title.length > letters ? 2 : 1);
    const edges = 2 * spacing.sm + stroke.thin;
    const heightOf = (item: WorkListItem) => {
      if (item.type === 'header') return smallLine + 2 * spacing.sm;
      if (hasTable) return Math.max(MIN_TARGET_DP, bodyLine + (item.address ? smallLine : 0) + edges);
      const smallLines = [item.customer, item.address, item.staff].filter(Boolean).length;
      const head = Math.max(smallLine, lineOf(fontSize.badge) + PILL_EDGES);
      return head + titleLines(item.title) * bodyLine + smallLines * smallLine + edges;
    };
    return { heightOf, titleLines };
  }, [hasTable, scale, width, fontScale]);
}
