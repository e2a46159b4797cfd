import { useState } from 'react';

interface AfterHidden {
  run(action: () => void): void;
  /** For the hidden (or dismissed) handler of the dialog that closes. */
  onHidden(): void;
}

/** For what a closing dialog opens next. Where two windows can't stand at once, it waits until the first is gone. */
export function createAfterHidden(deferUntilHidden: boolean): AfterHidden {
  let waiting: (() => void) | null = null;
  return {
    run(action) {
      if (deferUntilHidden) waiting = action;
      else action();
    },
    onHidden() {
      const action = waiting;
      waiting = null;
      action?.();
    },
  };
}

/** Android and browsers stack their windows, so nothing waits. */
export function useAfterHidden(): AfterHidden {
  const [pair] = useState(() => createAfterHidden(false));
  return pair;
}
