/** Answers a notice that runs the task: at once, or once more after the run under way, however many come meanwhile. */
export function coalesceNotices(task: () => Promise<unknown>): () => void {
  let isRunning = false;
  let isNoticed = false;

  async function run(): Promise<void> {
    isRunning = true;
    while (isNoticed) {
      isNoticed = false;
      await task().catch(() => {});
    }
    isRunning = false;
  }

  return () => {
    isNoticed = true;
    if (!isRunning) void run();
  };
}
