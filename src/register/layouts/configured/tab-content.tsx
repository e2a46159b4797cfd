import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import type { NarrowElement } from '../../../domain/register/layout/register-layout';
import { spacing } from '../../../ui/kit/theme';
import { RegisterButtonsBox } from '../../actions/tile/register-buttons-box';
import type { RegisterViewProps } from '../../screen/register-view-props';
import { useHalves } from '../halves';
import { KeypadPiece, MenuPiece, SubmitPiece } from '../pieces';

export interface TabContentProps {
  elements: readonly NarrowElement[];
  view: RegisterViewProps;
  renderCourses(variant: 'strip'): ReactNode;
}

/** A menu scrolls by itself, between whatever stands over and under it; other tabs scroll as a whole. */
export function TabContent({ elements, view, renderCourses }: TabContentProps) {
  const widthDp = useWindowDimensions().width * useHalves().orderShare - 2 * spacing.sm;
  const has = (type: NarrowElement['type']) => elements.some((element) => element.type === type);
  const takesRoom = (element: NarrowElement) =>
    element.type === 'buttons' && element.size === 'large' && !has('menu') && !has('keypad');

  const draw = (element: NarrowElement): ReactNode => {
    switch (element.type) {
      case 'menu':
        return <MenuPiece view={view} columns={3} narrow />;
      case 'keypad':
        return <KeypadPiece view={view} fill />;
      case 'courses':
        return renderCourses('strip');
      case 'buttons':
        return (
          <RegisterButtonsBox
            buttons={element.buttons}
            actions={view.actions}
            size={element.size}
            arrangement={takesRoom(element) ? 'grid' : 'row'}
            widthDp={widthDp}
            style={styles.filling}
            renderSubmit={(id, look) => <SubmitPiece view={view} variant={id} look={look} style={styles.filling} />}
          />
        );
      case 'order':
        return null;
    }
  };
  const drawn = elements.map((element, index) => (
    <View key={index} style={[styles[element.type], takesRoom(element) && styles.filling]}>
      {draw(element)}
    </View>
  ));
  if (!has('menu')) return <ScrollView contentContainerStyle={styles.page}>{drawn}</ScrollView>;
  const menu = elements.findIndex(({ type }) => type === 'menu');
  return (
    <>
      <Beside>{drawn.slice(0, menu)}</Beside>
      {drawn[menu]}
      <Beside>{drawn.slice(menu + 1)}</Beside>
    </>
  );
}

/** As high as what it holds, and scrolls once that would leave the menu no room. */
const Beside = ({ children }: { children: readonly ReactNode[] }) =>
  children.length > 0 && (
    <ScrollView keyboardShouldPersistTaps="handled" style={styles.beside}>
      {children}
    </ScrollView>
  );

/** The categories, and one product under them. */
const MENU_MIN_DP = 120;

const styles = StyleSheet.create({
  page: { flexGrow: 1, paddingBottom: spacing.sm },
  menu: { flex: 1, minHeight: MENU_MIN_DP },
  beside: { flexGrow: 0, flexShrink: 1 },
  keypad: { flexGrow: 1, margin: spacing.sm, marginBottom: 0 },
  buttons: { margin: spacing.sm, marginBottom: 0 },
  courses: {},
  order: {},
  filling: { flexGrow: 1 },
});
