import { useDrawerStatus } from '@react-navigation/drawer';
import { memo, type ComponentType } from 'react';
import { Platform, StyleSheet, View, type ViewStyle } from 'react-native';

export function DrawerContent({ menu }: { menu: ComponentType }) {
  const open = useDrawerStatus() === 'open';
  return (
    <View style={[styles.fill, !open && Platform.OS === 'web' && HIDDEN_ONCE_OUT]}>
      <Drawn menu={menu} open={open} />
    </View>
  );
}

/** Every step from page to page comes by here, and a menu that nobody sees needn't follow. */
const Drawn = memo(
  ({ menu: Menu }: { menu: ComponentType; open: boolean }) => <Menu />,
  (_, { open }) => !open,
);

/** A browser only moves a closed drawer out of the window, where the keyboard would still find its buttons. */
const HIDDEN_ONCE_OUT = {
  visibility: 'hidden',
  transitionProperty: 'visibility',
  transitionDuration: '0.3s',
} as ViewStyle;

const styles = StyleSheet.create({ fill: { flex: 1 } });
