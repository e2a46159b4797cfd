export const PAGE_SIZE = 100;
/** A list without end must not keep the till busy for good. */
export const MAX_PAGES = 100;

interface Page {
  hasMore: boolean;
  endCursor: string | null;
}

/** Reads a list page after page, and answers whether it came to the end. */
export async function readEveryPage(readPage: (after: string | null) => Promise<Page>): Promise<boolean> {
  let after: string | null = null;
  for (let pages = 0; pages < MAX_PAGES; pages += 1) {
    const { hasMore, endCursor } = await readPage(after);
    if (!hasMore) return true;
    if (endCursor === null || endCursor === after) return false;
    after = endCursor;
  }
  return false;
}
