import { PAID_HOLD_MS, type DisplayNews } from '../../domain/guest-display/display-events';
import { Observed } from '../../platform/observed';
import { IDLE, reduceDisplay, type CustomerDisplayEvent, type CustomerDisplayState } from './display-state';

export interface DisplayBrand {
  /** Empty when there is none. */
  locationName: string;
  logoKey: string | null;
}

export interface DisplaySnapshot {
  state: CustomerDisplayState;
  brand: DisplayBrand;
}

export const NO_BRAND: DisplayBrand = { locationName: '', logoKey: null };

export function createDisplayStore() {
  const shown = new Observed<DisplaySnapshot>({ state: IDLE, brand: NO_BRAND });
  let paidTimer: ReturnType<typeof setTimeout> | undefined;
  /** The register that spoke last. */
  let speaker: string | null = null;

  function dispatch(event: CustomerDisplayEvent): void {
    const before = shown.get().state;
    const state = reduceDisplay(before, event);
    if (state !== before) shown.patch({ state });
    if (event.type !== 'paid') return;
    clearTimeout(paidTimer);
    paidTimer = setTimeout(() => dispatch({ type: 'paidWasSeen' }), PAID_HOLD_MS);
  }

  return {
    dispatch,
    /** A register that lies under another one may close when it has long had no say here. */
    fromRegister(registerId: string, event: DisplayNews): void {
      if (event.type === 'registerLeft') {
        if (speaker !== registerId) return;
        speaker = null;
      } else if (event.type === 'productTapped' || event.type === 'paid') {
        speaker = registerId;
      }
      dispatch(event);
    },
    setBrand(brand: DisplayBrand): void {
      const { locationName, logoKey } = shown.get().brand;
      if (brand.locationName !== locationName || brand.logoKey !== logoKey) shown.patch({ brand });
    },
    getSnapshot: shown.get,
    subscribe: shown.subscribe,
  };
}

/** The operator's screens and the guests' run side by side in one process, and share this. */
export const customerDisplay = createDisplayStore();
