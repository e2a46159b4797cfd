import { createContext, use, useCallback, useEffect, useImperativeHandle, useRef, type ReactNode } from 'react';
import { StyleSheet, View, type ScrollViewInstance, type ViewInstance } from 'react-native';
import { KeyboardScroll } from '../../../platform/keyboard';
import type { KeyboardScrollProps } from '../../../platform/keyboard/keyboard';
import { spacing } from '../theme';
import type { FormProblem } from './form-problem';

const ScrollTo = createContext((_part: ViewInstance) => {});
const Problem = createContext<FormProblem | null>(null);

/** Tells the parts inside it what is wrong. */
export const ProblemProvider = Problem.Provider;

type FormScrollProps = KeyboardScrollProps & { problem?: FormProblem | null };

/** The body of a form, which shows what its problem is about. The text belongs beside the button. */
export function FormScroll({ ref, problem = null, children, ...scroll }: FormScrollProps) {
  const view = useRef<ScrollViewInstance>(null);
  useImperativeHandle(ref, () => view.current!, []);
  const scrollTo = useCallback((part: ViewInstance) => {
    const content = view.current?.getInnerViewRef();
    if (content) part.measureLayout(content, (_x, y) => view.current?.scrollTo({ y: Math.max(0, y - spacing.sm) }));
  }, []);
  return (
    <KeyboardScroll ref={view} {...scroll}>
      <ScrollTo value={scrollTo}>
        <Problem value={problem}>{children}</Problem>
      </ScrollTo>
    </KeyboardScroll>
  );
}

/** What a problem of the form may be about. */
export function FormPart({ name, children }: { name: string; children: ReactNode }) {
  const scrollTo = use(ScrollTo);
  const problem = use(Problem);
  const part = useRef<ViewInstance>(null);
  useEffect(() => {
    if (problem?.part === name && part.current) scrollTo(part.current);
  }, [problem, name, scrollTo]);
  return (
    <View ref={part} style={styles.part}>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({ part: { gap: spacing.md } });
