import { TILL_CATALOG_DEPS } from '../../../accounts/access/till-catalog-deps';
import { log } from '../../../platform/log';
import { syncCatalog } from '../../../store/catalogue/download/sync-catalog';
import type { LocalDb } from '../../../store/local-db';
import { Observed } from '../../../platform/observed';
import { useObserved } from '../../../ui/kit/observed';
import { setCatalogEditSigner } from '../access/edit-signer';
import type { CatalogEditTarget } from '../access/edit-target';

export interface MenuEditNotice {
  title: string;
  message: string;
}

export interface MenuEditState {
  editing: boolean;
  target: CatalogEditTarget | null;
  section: 'products' | 'modifiers';
  /** The catalogue is being downloaded after a change. */
  resyncing: boolean;
  resyncFailed: boolean;
  notice: MenuEditNotice | null;
}

const AT_START = { editing: false, target: null, section: 'products' } as const;
const NOT_UP_TO_DATE: MenuEditNotice = {
  title: 'Modifica salvata',
  message: 'Salvata, ma il Catalogo non si è aggiornato: premi Sincronizza.',
};

/** What is being changed on the menu of one register. */
export class MenuEditSession {
  readonly state = new Observed<MenuEditState>({
    ...AT_START,
    resyncing: false,
    resyncFailed: false,
    notice: null,
  });
  /** The category in front. It stays there while the device is turned, and the register laid out anew. */
  readonly category = new Observed<string | null>(null);
  isShown = false;
  private pressed: CatalogEditTarget | null = null;
  private readonly download: (locationId: string) => Promise<boolean>;
  private isRunning = false;
  /** The last location that was asked for while a download ran. */
  private pending: string | null = null;

  constructor(download: (locationId: string) => Promise<boolean>) {
    this.download = download;
  }

  /** What was `pressed` is brought into sight, also for somebody who may not change it. */
  begin(target: CatalogEditTarget | null, pressed: CatalogEditTarget | null): void {
    this.pressed = pressed;
    this.state.patch({ editing: true, target });
  }

  /** The product that is still to be brought into sight. */
  get pressedProduct(): { productId: string; categoryId: string } | null {
    const { pressed } = this;
    return pressed?.kind === 'product-edit' ? { productId: pressed.product.id, categoryId: pressed.categoryId } : null;
  }

  readonly pressedIsShown = (): void => void (this.pressed = null);

  /** An approval is good for one stay. */
  readonly end = (): void => {
    setCatalogEditSigner(null);
    this.pressed = null;
    if (this.state.get().editing) this.state.patch(AT_START);
  };

  /** Nobody changes a menu that isn't there. Answers what to call when it goes. */
  readonly show = (): (() => void) => {
    this.isShown = true;
    return () => {
      this.isShown = false;
      this.end();
    };
  };

  readonly select = (target: CatalogEditTarget | null): void => this.state.patch({ target });

  readonly setSection = (section: MenuEditState['section']): void => this.state.patch({ section, target: null });

  readonly tell = (notice: MenuEditNotice): void => this.state.patch({ notice });

  /** A catalogue that couldn't be downloaded has its turn when nothing else is to be said. */
  noticeInFront(): MenuEditNotice | null {
    const { notice, resyncFailed } = this.state.get();
    return notice ?? (resyncFailed ? NOT_UP_TO_DATE : null);
  }

  readonly dismissNotice = (): void =>
    this.state.patch(this.state.get().notice ? { notice: null } : { resyncFailed: false });

  /** Brings the menu as it is after a change. Whatever is asked for while a download runs needs one more, and only one. */
  readonly resync = (locationId: string): void => {
    this.pending = locationId;
    if (!this.isRunning) void this.downloadAll();
  };

  private async downloadAll(): Promise<void> {
    this.isRunning = true;
    this.state.patch({ resyncing: true });
    let isApplied = true;
    while (this.pending !== null) {
      const locationId = this.pending;
      this.pending = null;
      isApplied = await this.download(locationId);
    }
    this.isRunning = false;
    this.state.patch({ resyncing: false, ...(!isApplied && { resyncFailed: true }) });
  }
}

/** Never fails: what was changed is saved, whether this till knows of it yet or not. */
export async function resyncCatalog(db: LocalDb, locationId: string): Promise<boolean> {
  try {
    const { status } = await syncCatalog(TILL_CATALOG_DEPS, db, locationId);
    return status === 'applied';
  } catch (error) {
    log.warn('modifica menu: catalogo non riscaricato', error);
    return false;
  }
}

export const useMenuEdit = ({ state }: MenuEditSession): MenuEditState => useObserved(state);
