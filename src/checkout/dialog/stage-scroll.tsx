import { useEffect, useRef, type ReactNode } from 'react';
import { StyleSheet, type ScrollViewInstance } from 'react-native';
import { KeyboardScroll } from '../../platform/keyboard';
import { spacing } from '../../ui/kit/theme';
import { Cued } from '../../ui/kit/surfaces/cued-scroll';
import { focusWindowOf } from '../../ui/kit/surfaces/focus-first';

interface StageScrollProps {
  page: string;
  /** What has come in at its end, and is what the operator needs now; null while nothing has. */
  end: string | null;
  children: ReactNode;
}

/** The body of the checkout. Whatever comes next in it is read from its top. */
export function StageScroll({ page, end, children }: StageScrollProps) {
  const scroll = useRef<ScrollViewInstance>(null);
  useEffect(() => {
    if (end !== null) scroll.current?.scrollToEnd({ animated: false });
  }, [end]);
  useEffect(() => {
    scroll.current?.scrollTo({ y: 0, animated: false });
    focusWindowOf(scroll.current);
  }, [page]);
  return (
    <Cued style={styles.scroll}>
      {(heard) => (
        <KeyboardScroll
          ref={scroll}
          follow
          clearance={spacing.lg}
          keyboardShouldPersistTaps="handled"
          style={styles.scroll}
          {...heard}
        >
          {children}
        </KeyboardScroll>
      )}
    </Cued>
  );
}

const styles = StyleSheet.create({ scroll: { flexGrow: 0, flexShrink: 1 } });
