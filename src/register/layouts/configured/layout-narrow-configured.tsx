import { useMemo, useState, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import type { RegisterButtonConfig } from '../../../domain/register/layout/buttons';
import { resolveNarrowLayout } from '../../../domain/register/layout/narrow-layout';
import type { RegisterLayout } from '../../../domain/register/layout/register-layout';
import { RegisterAppearanceProvider } from '../../../menu/tiles/register-appearance';
import { colors, spacing } from '../../../ui/kit/theme';
import { SegmentedTabs } from '../../../ui/pages/segmented-tabs';
import { RegisterButtonTile } from '../../actions/tile/register-button-tile';
import { useRegisterActions } from '../../actions/use-register-actions';
import { isSubmitVariant } from '../../kitchen-send/submit-slot';
import type { RegisterViewProps } from '../../screen/register-view-props';
import { InfoPiece, LinesPiece, MenuEditPiece, RegisterGround, SubmitPiece } from '../pieces';
import { behind } from '../behind';
import { useHalves } from '../halves';
import { SideButtons, sideButton } from '../side-buttons';
import { drawnTabs } from './drawn-tabs';
import { buttonsOf, layoutTraits } from './layout-traits';
import { lacksConfirm, sendsBesideTotal } from './missing-submit';
import { TabContent } from './tab-content';
import { TotalRow } from './total-row';

export interface LayoutNarrowConfiguredProps extends RegisterViewProps {
  layout: RegisterLayout;
  renderCourses(variant: 'strip'): ReactNode;
  tab: string;
  onTabChange(tab: string): void;
}

/** A register for a hand: the order above, and under it the tabs that the business made. */
export function LayoutNarrowConfigured(props: LayoutNarrowConfiguredProps) {
  const { layout, tab, onTabChange, renderCourses, ...view } = props;
  const { top, tabs: made } = useMemo(() => resolveNarrowLayout(layout), [layout]);
  const halves = useHalves();
  const tabs = drawnTabs(made, view.actions.base);
  const front = tabs.find(({ id }) => id === tab) ?? tabs[0]!;
  // A tab stays once it was shown: the menu where the operator left it, and the keypad ready at once.
  const [opened, keep] = useState<readonly string[]>([front.id]);
  if (!opened.includes(front.id)) keep([...opened, front.id]);
  return (
    <RegisterAppearanceProvider appearance={layout.appearance}>
      <RegisterGround view={view} style={halves.ground}>
        <View style={styles.fill}>
          <InfoPiece view={view} placeHidden={!layoutTraits(layout, false).namesPlace} style={styles.info} />
          <View style={[styles.fill, styles.row]}>
            <View style={styles.fill}>
              <LinesPiece view={view} />
            </View>
            <ButtonBar buttons={buttonsOf(top.elements)} share={halves.orderShare} view={view} />
          </View>
          <TotalRow
            view={view}
            sends={sendsBesideTotal(layout)}
            confirms={lacksConfirm(buttonsOf([...top.elements, ...front.elements]))}
            style={styles.footer}
          />
        </View>
        <View style={halves.lower}>
          <View style={styles.tabs}>
            <SegmentedTabs tabs={tabs} value={front.id} onChange={onTabChange} fill />
          </View>
          <View style={styles.fill}>
            {tabs.map(
              (one) =>
                opened.includes(one.id) && (
                  <View key={one.id} {...behind(one !== front)} style={[styles.page, one === front && styles.front]}>
                    <TabContent elements={one.elements} view={view} renderCourses={renderCourses} />
                  </View>
                ),
            )}
          </View>
        </View>
        <MenuEditPiece view={view} />
      </RegisterGround>
    </RegisterAppearanceProvider>
  );
}

interface ButtonBarProps {
  buttons: readonly RegisterButtonConfig[];
  share: number;
  view: RegisterViewProps;
}

/** The buttons beside the order. */
function ButtonBar({ buttons, share, view }: ButtonBarProps) {
  const actions = useRegisterActions(view.actions);
  const shown = buttons.filter(({ id }) => actions[id]);
  if (shown.length === 0) return null;
  return (
    <View>
      <SideButtons count={shown.length} share={share}>
        {shown.map((button) =>
          isSubmitVariant(button.id) ? (
            <SubmitPiece key={button.id} view={view} variant={button.id} style={sideButton} />
          ) : (
            <RegisterButtonTile
              key={button.id}
              button={button}
              action={actions[button.id]!}
              look="bar"
              style={sideButton}
            />
          ),
        )}
      </SideButtons>
    </View>
  );
}

const FOOTER_DP = 48;

const styles = StyleSheet.create({
  fill: { flex: 1 },
  info: { margin: spacing.sm, marginBottom: 0 },
  row: { flexDirection: 'row' },
  footer: { height: FOOTER_DP, margin: spacing.sm },
  tabs: { paddingHorizontal: spacing.sm },
  page: { ...StyleSheet.absoluteFill, backgroundColor: colors.surface, pointerEvents: 'none' },
  front: { zIndex: 1, pointerEvents: 'auto' },
});
