import { StyleSheet } from 'react-native';
import MapView, { Marker } from 'react-native-maps';
import type { MapProps } from './map';

export function GoogleMap({ points, region, drawPoint, onSelect }: MapProps) {
  return (
    <MapView initialRegion={region} style={StyleSheet.absoluteFill}>
      {points.map((point) => (
        <Marker key={point.id} coordinate={point} tracksViewChanges={false} onPress={() => onSelect(point.id)}>
          {drawPoint(point.order)}
        </Marker>
      ))}
    </MapView>
  );
}
