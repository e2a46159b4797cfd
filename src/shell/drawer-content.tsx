import { useDrawerStatus } from '@react-navigation/drawer';
import { memo, useDeferredValue, useEffect, useRef, type ComponentType } from 'react';
import { Platform, StyleSheet, View, type ViewInstance, type ViewStyle } from 'react-native';
import { returnFocus } from '../ui/kit/surfaces/return-focus';
import { useFrontRoute } from '../ui/navigation/front-route';
import { AfterFirstPage } from '../ui/pages/after-first-page';

export function DrawerContent({ menu }: { menu: ComponentType }) {
  const open = useDrawerStatus() === 'open';
  const { kind, voice } = useFrontRoute();
  const place = useDeferredValue(kind === 'primary' ? voice : null);
  const drawer = useRef<ViewInstance>(null);
  useEffect(() => {
    if (!open || Platform.OS !== 'web') return;
    const view = drawer.current;
    focusInPlace(view);
    return () => returnFocus(view);
  }, [open]);
  return (
    <View ref={drawer} tabIndex={-1} style={[styles.fill, Platform.OS === 'web' && (open ? NO_RING : HIDDEN_ONCE_OUT)]}>
      <Drawn menu={menu} open={open} place={place} />
    </View>
  );
}

interface DrawnProps {
  menu: ComponentType;
  open: boolean;
  /** Where a finger can pull the menu out; null on the other pages. */
  place: string | null;
}

/**
 * Every step from page to page comes by here. A menu that nobody sees follows only from place to place, because it is
 * pulled out as it was drawn last.
 */
const Drawn = memo(
  ({ menu: Menu }: DrawnProps) => (
    <AfterFirstPage>
      <Menu />
    </AfterFirstPage>
  ),
  (last, next) => !next.open && (next.place === null || next.place === last.place),
);

/** From here the Tab key goes on to the first button of the menu. The drawer still slides in, so nothing may scroll to it. */
const focusInPlace = (drawer: unknown) => (drawer as HTMLElement | null)?.focus({ preventScroll: true });
const NO_RING = { outlineStyle: 'none' } as unknown as ViewStyle;

/** A browser only moves a closed drawer out of the window, where the keyboard would still find its buttons. */
const HIDDEN_ONCE_OUT = {
  visibility: 'hidden',
  transitionProperty: 'visibility',
  transitionDuration: '0.3s',
} as ViewStyle;

const styles = StyleSheet.create({ fill: { flex: 1 } });
