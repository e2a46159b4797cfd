import { messageOf } from '../../../domain/message-of';
import { isAllowedOrigin, isExternalOpenable, parseWebViewMessage, webPanelUrl } from '../../../domain/works/web-panel';
import { log } from '../../../platform/log';
import { openLink } from '../../../platform/open-link';
import type { PageScripts } from '../../../platform/web-view/web-view';
import { Observed } from '../../../platform/observed';
import { requestFieldWorksPull } from '../pull/field-works-loop';
import { cookieStorageFor, sessionInjection } from './panel-session';
import { noteWebPanelSaved } from './saved-pages';

/** How often a page may say that its session has run out before somebody has to look into it. */
const MAX_TOKEN_REFRESHES = 2;

export type PanelState =
  | { name: 'loading' | 'unavailable' | 'noSession' | 'failed' | 'expired' }
  /** Each generation is shown by a view of its own. */
  | { name: 'ready'; url: string; scripts: PageScripts; generation: number };

export interface PanelOptions {
  /** The back office's address. */
  base: string;
  path: string;
  /** Null on a device that can't show pages. */
  scriptOrigin: ((url: string) => string) | null;
  getIdToken: () => Promise<string | null>;
  close: () => void;
}

/** One page of the back office inside the app, signed in as whoever is at work. */
export class PanelPage {
  readonly shown = new Observed<PanelState>({ name: 'loading' });
  private readonly options: PanelOptions;
  private refreshes = 0;
  /** What an older one still hears or asks no longer counts. */
  private generation = 0;

  constructor(options: PanelOptions) {
    this.options = options;
  }

  readonly load = async (): Promise<void> => {
    const generation = ++this.generation;
    const { scriptOrigin } = this.options;
    const url = this.url();
    if (url === null || scriptOrigin === null) return this.shown.set({ name: 'unavailable' });
    this.shown.set({ name: 'loading' });
    const scripts = await this.signIn(scriptOrigin(url)).catch((error: unknown) => {
      log.warn('pannello web: accesso non riuscito', messageOf(error));
      return null;
    });
    if (generation !== this.generation) return;
    this.shown.set(scripts ? { name: 'ready', url, scripts, generation } : { name: 'noSession' });
  };

  readonly stop = (): void => void this.generation++;

  private url(): string | null {
    try {
      return webPanelUrl(this.options.base, this.options.path);
    } catch {
      return null;
    }
  }

  private async signIn(origin: string): Promise<PageScripts | null> {
    const { base, getIdToken } = this.options;
    const idToken = await getIdToken();
    const secure = new URL(base).protocol === 'https:';
    return idToken === null ? null : sessionInjection({ idToken }, { ...cookieStorageFor(base), origin, secure });
  }

  readonly failed = (): void => {
    if (this.shown.get().name === 'ready') this.shown.set({ name: 'failed' });
  };

  /** Only the back office itself is shown here. What else a page leads to belongs to other apps. */
  readonly shouldLoad = (url: string, isMainFrame: boolean): boolean => {
    if (isAllowedOrigin(url, this.options.base)) return true;
    if (!isMainFrame) return url.startsWith('https://');
    if (isExternalOpenable(url)) {
      openLink(url).catch((error: unknown) => log.warn('pannello web: link esterno non aperto', error));
    }
    return false;
  };

  readonly hear = (text: string, sender: string): void => {
    const { base, close } = this.options;
    const message = isAllowedOrigin(sender, base) ? parseWebViewMessage(text) : null;
    if (!message || this.shown.get().name !== 'ready') return;
    if (message.type === 'tokenExpired') return this.renewSession();
    if (message.type === 'saved') {
      this.refreshes = 0;
      noteWebPanelSaved(message.path);
      requestFieldWorksPull();
    }
    close();
  };

  private renewSession(): void {
    if (this.refreshes >= MAX_TOKEN_REFRESHES) return this.shown.set({ name: 'expired' });
    this.refreshes += 1;
    void this.load();
  }
}
