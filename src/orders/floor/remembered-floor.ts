import { tabOfFloor } from './floor-plan';

let lastTab: string | null = null;

/** The tab that the floor opens on, for as long as the app runs. */
export const rememberedFloor = (): string | null => lastTab;

export function rememberFloor(tabId: string): void {
  lastTab = tabId;
}

/** For whoever leaves a table for the floor. */
export const rememberFloorOfTable = (floorId: string | null): void => rememberFloor(tabOfFloor(floorId));
