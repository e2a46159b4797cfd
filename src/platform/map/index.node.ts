import type { LoadMap } from './map';

export const loadMap: LoadMap = async () => null;
