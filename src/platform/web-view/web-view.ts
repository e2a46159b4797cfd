import type { ComponentType } from 'react';

/** Scripts that the page's own frame runs: before the page does anything, and when the view goes away. */
export interface PageScripts {
  opening: string;
  closing: string;
}

export interface WebViewProps {
  url: string;
  scripts: PageScripts;
  /** Asked of every address that the view is about to load. A browser asks nobody. */
  shouldLoad: (url: string, isMainFrame: boolean) => boolean;
  /** The sender is the address of the page or of the frame in it that posted the text. */
  onMessage: (text: string, sender: string) => void;
  onFailed: () => void;
}

export interface WebViewFacility {
  View: ComponentType<WebViewProps>;
  /** The origin of the page that runs the scripts for one at `url`. */
  scriptOrigin: (url: string) => string;
}
