import { useEffect, useRef, type ReactNode } from 'react';
import { StyleSheet, type ScrollViewInstance } from 'react-native';
import { KeyboardScroll } from '../../platform/keyboard';
import { spacing } from '../../ui/kit/theme';
import { focusWindowOf } from '../../ui/kit/surfaces/focus-first';

/** The body of the checkout. Whatever comes next in it is read from its top. */
export function StageScroll({ page, children }: { page: string; children: ReactNode }) {
  const scroll = useRef<ScrollViewInstance>(null);
  useEffect(() => {
    scroll.current?.scrollTo({ y: 0, animated: false });
    focusWindowOf(scroll.current);
  }, [page]);
  return (
    <KeyboardScroll
      ref={scroll}
      follow
      clearance={spacing.lg}
      keyboardShouldPersistTaps="handled"
      style={styles.scroll}
    >
      {children}
    </KeyboardScroll>
  );
}

const styles = StyleSheet.create({ scroll: { flexGrow: 0, flexShrink: 1 } });
