import type { ComponentType, ReactElement } from 'react';

export interface MapPoint {
  id: string;
  /** The number that stands there. */
  order: number;
  latitude: number;
  longitude: number;
}

export interface MapRegion {
  /** Of the centre. */
  latitude: number;
  longitude: number;
  latitudeDelta: number;
  longitudeDelta: number;
}

export interface MapProps {
  points: readonly MapPoint[];
  /** Where the map opens. */
  region: MapRegion;
  /** Drawn once for each point. */
  drawPoint: (order: number) => ReactElement;
  onSelect: (id: string) => void;
}

/** Null where no map can be shown. */
export type LoadMap = () => Promise<ComponentType<MapProps> | null>;
