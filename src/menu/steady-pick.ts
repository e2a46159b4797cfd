import type { ViewProps } from 'react-native';

/**
 * The tiles of one category serve the next one too, which is several times faster than making new ones. A finger that lies
 * on a tile meanwhile chose what stood there before, and must not sell what stands there now.
 */
export class SteadyPick {
  private isTouched = false;
  private hasSlipped = false;

  constructor(onPick: (productId: string) => void) {
    this.pick = (productId) => {
      if (!this.hasSlipped) onPick(productId);
      this.hasSlipped = false;
    };
  }

  readonly pick: (productId: string) => void;

  readonly tilesChanged = (): void => {
    this.hasSlipped = this.isTouched;
  };

  /** For the view around the tiles. */
  readonly touches: Pick<ViewProps, 'onTouchStart' | 'onTouchEnd' | 'onTouchCancel'> = {
    onTouchStart: () => {
      this.isTouched = true;
      this.hasSlipped = false;
    },
    onTouchEnd: () => this.lift(),
    onTouchCancel: () => this.lift(),
  };

  private lift(): void {
    this.isTouched = false;
  }
}
