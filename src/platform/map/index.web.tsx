import { Pressable, StyleSheet, View } from 'react-native';
import type { LoadMap, MapProps } from './map';

/** Only how the points lie to each other: streets would have to come from somebody else's server. */
function Sketch({ points, region, drawPoint, onSelect }: MapProps) {
  return (
    <View style={StyleSheet.absoluteFill}>
      {points.map((point) => {
        const left = 0.5 + (point.longitude - region.longitude) / region.longitudeDelta;
        const top = 0.5 - (point.latitude - region.latitude) / region.latitudeDelta;
        return (
          <Pressable
            key={point.id}
            onPress={() => onSelect(point.id)}
            style={[styles.point, { left: `${100 * left}%`, top: `${100 * top}%` }]}
          >
            {drawPoint(point.order)}
          </Pressable>
        );
      })}
    </View>
  );
}

export const loadMap: LoadMap = async () => Sketch;

const styles = StyleSheet.create({ point: { position: 'absolute', transform: 'translate(-50%, -50%)' } });
