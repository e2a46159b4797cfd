import { Component, type ReactNode } from 'react';
import { log } from '../../platform/log';

/** A guest had better see an empty screen than a broken one. The next thing that there is to show gets a fresh start. */
export class DisplayErrorBoundary extends Component<{ children: ReactNode }, { failed: boolean }> {
  override state = { failed: false };

  static getDerivedStateFromError() {
    return { failed: true };
  }

  override componentDidCatch(error: unknown): void {
    log.error('display cliente: errore di render, display vuoto', error);
  }

  override render(): ReactNode {
    return this.state.failed ? null : this.props.children;
  }
}
