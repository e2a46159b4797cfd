import { Component, type ErrorInfo, type ReactNode } from 'react';
import { log } from '../../platform/log';

interface ErrorCatcherProps {
  /** As the log names it. */
  what: string;
  /** The page that says so; without one nothing is drawn, and it tries again by itself. */
  page?: (retry: () => void) => ReactNode;
  children: ReactNode;
}

const FIRST_PAUSE_MS = 1000;
const LONGEST_PAUSE_MS = 60_000;

/** What fails takes nothing else along, and comes back: a full disk or a busy file is well again soon. */
export class ErrorCatcher extends Component<ErrorCatcherProps, { failed: boolean }> {
  override state = { failed: false };
  private pauseMs = FIRST_PAUSE_MS;
  private timer: ReturnType<typeof setTimeout> | undefined;

  static getDerivedStateFromError() {
    return { failed: true };
  }

  override componentDidCatch(error: Error, { componentStack }: ErrorInfo) {
    log.error(`«${this.props.what}»: errore di schermata`, error, componentStack);
    if (this.props.page) return;
    this.timer = setTimeout(this.retry, this.pauseMs);
    this.pauseMs = Math.min(2 * this.pauseMs, LONGEST_PAUSE_MS);
  }

  override componentWillUnmount() {
    clearTimeout(this.timer);
  }

  private readonly retry = (): void => this.setState({ failed: false });

  override render() {
    const { page, children } = this.props;
    return this.state.failed ? page?.(this.retry) : children;
  }
}
