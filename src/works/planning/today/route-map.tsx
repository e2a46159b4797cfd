import { useEffect, useMemo, useState, type ComponentType } from 'react';
import { StyleSheet, View } from 'react-native';
import { loadMap } from '../../../platform/map';
import type { MapProps } from '../../../platform/map/map';
import { useIsLow } from '../../../ui/kit/screen-class';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors, radius } from '../../../ui/kit/theme';
import { mapMarkers, regionFor, type MapStop } from './map-stops';

interface RouteMapProps {
  stops: readonly MapStop[];
  onSelectStop: (workId: string) => void;
}

/** The stops on a map, where the device has one; otherwise nothing. */
export function RouteMap({ stops, onSelectStop }: RouteMapProps) {
  const [Map, setMap] = useState<ComponentType<MapProps> | null>(null);
  useEffect(() => {
    void loadMap().then((map) => setMap(() => map));
  }, []);
  const markers = useMemo(() => mapMarkers(stops), [stops]);
  const region = regionFor(markers);
  const isLow = useIsLow();
  if (!Map || !region) return null;
  return (
    <View
      role="group"
      accessibilityLabel={`Mappa con ${markers.length} punti numerati`}
      style={[styles.frame, isLow && styles.low]}
    >
      {/* A map opens where its points are, and doesn't follow them: for other points it opens anew. */}
      <Map
        key={Object.values(region).join()}
        points={markers}
        region={region}
        onSelect={onSelectStop}
        drawPoint={(order) => (
          <View style={styles.badge}>
            <PosText weight="bold" tone="onAccent">
              {order}
            </PosText>
          </View>
        )}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  frame: { height: 176, borderRadius: radius.lg, overflow: 'hidden', backgroundColor: colors.surfaceSoft },
  // Or the first stop would lie below the edge.
  low: { height: 96 },
  badge: {
    width: 32,
    height: 32,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.full,
    backgroundColor: colors.primary,
  },
});
