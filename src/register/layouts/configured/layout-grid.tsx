import { memo, useMemo, useState, type ReactNode } from 'react';
import { StyleSheet, View, type LayoutChangeEvent, type ViewStyle } from 'react-native';
import {
  menuGridColumns,
  registerEditCardBox,
  resolveRegisterRects,
  type RegisterBox,
  type RegisterScreenSize,
} from '../../../domain/register/layout/boxes';
import { registerButtonSize } from '../../../domain/register/layout/button-rows';
import type {
  RegisterButtonNode,
  RegisterLayout,
  RegisterPiece,
} from '../../../domain/register/layout/register-layout';
import { useMenuEdit } from '../../../menu/edit/mode/menu-edit-session';
import { RegisterAppearanceProvider } from '../../../menu/tiles/register-appearance';
import { colors, shape, spacing, stroke } from '../../../ui/kit/theme';
import type { RegisterActionsFeed } from '../../actions/register-action';
import { RegisterButtonTile } from '../../actions/tile/register-button-tile';
import { useRegisterActions } from '../../actions/use-register-actions';
import { isSubmitVariant } from '../../kitchen-send/submit-slot';
import type { RegisterViewProps } from '../../screen/register-view-props';
import { behind } from '../behind';
import { InfoPiece, KeypadPiece, LinesPiece, MenuEditPiece, MenuPiece, RegisterGround, SubmitPiece } from '../pieces';
import { counterLacksConfirm } from './missing-submit';
import { TotalRow } from './total-row';

export interface LayoutGridProps extends RegisterViewProps {
  layout: RegisterLayout;
  renderCourses(variant: 'column'): ReactNode;
}

/** A register for a counter, with every piece where the business put it. */
export function LayoutGrid(view: LayoutGridProps) {
  const { layout } = view;
  const [size, setSize] = useState<RegisterScreenSize | null>(null);
  const measured = ({ nativeEvent: { layout: area } }: LayoutChangeEvent) =>
    setSize((held) =>
      held?.widthDp === area.width && held.heightDp === area.height
        ? held
        : { widthDp: area.width, heightDp: area.height },
    );
  const { pieces, buttons, editBox } = useMemo(() => placed(layout, size), [layout, size]);
  const card = useMenuEdit(view.menuEdit).editing ? editBox : null;
  const uncovered = useMemo(() => buttons.filter(({ box }) => !liesUnder(card, box)), [buttons, card]);
  return (
    <RegisterAppearanceProvider appearance={layout.appearance}>
      <RegisterGround view={view}>
        <View style={styles.fill} onLayout={measured}>
          {pieces.map(({ piece, box }) => (
            <View
              key={piece.type}
              {...behind(liesUnder(card, box))}
              style={[styles.piece, piece.type === 'lines' && styles.panel, placeOf(box)]}
            >
              {PIECES[piece.type](view, box)}
            </View>
          ))}
          {uncovered.map(
            ({ piece: { button }, box }) =>
              isSubmitVariant(button.id) && (
                <View key={button.id} style={[styles.piece, placeOf(box)]}>
                  <SubmitPiece view={view} variant={button.id} look={button} room={insideOf(box)} style={styles.tile} />
                </View>
              ),
          )}
          <ButtonTiles buttons={uncovered} actions={view.actions} />
          {editBox && <MenuEditPiece view={view} style={placeOf(editBox)} />}
        </View>
      </RegisterGround>
    </RegisterAppearanceProvider>
  );
}

interface Placed<Piece> {
  piece: Piece;
  box: RegisterBox;
}

function placed({ root }: RegisterLayout, size: RegisterScreenSize | null) {
  const pieces: Placed<RegisterPiece>[] = [];
  const buttons: Placed<RegisterButtonNode>[] = [];
  for (const { piece, ...box } of size ? resolveRegisterRects(root.children, size) : []) {
    if (piece.type === 'button') buttons.push({ piece, box });
    else pieces.push({ piece, box });
  }
  return { pieces, buttons, editBox: size && registerEditCardBox(root.children, size) };
}

/** The card is drawn over whole pieces. */
function liesUnder(card: RegisterBox | null, { leftDp, topDp, widthDp, heightDp }: RegisterBox): boolean {
  if (card === null) return false;
  const across = leftDp + widthDp / 2 - card.leftDp;
  const down = topDp + heightDp / 2 - card.topDp;
  return across > 0 && across < card.widthDp && down > 0 && down < card.heightDp;
}

const placeOf = ({ leftDp, topDp, widthDp, heightDp }: RegisterBox): ViewStyle => ({
  position: 'absolute',
  left: leftDp,
  top: topDp,
  width: widthDp,
  height: heightDp,
});

/** What the sides of a button leave for its label. */
const insideOf = ({ widthDp, heightDp }: RegisterBox) => ({ widthDp: widthDp - 2 * spacing.md, heightDp });

const PIECES: Record<RegisterPiece['type'], (view: LayoutGridProps, box: RegisterBox) => ReactNode> = {
  menu: (view, { widthDp }) => <MenuPiece view={view} columns={menuGridColumns(widthDp)} />,
  lines: (view) => <LinesPiece view={view} />,
  table: (view) => <InfoPiece view={view} style={styles.tile} />,
  total: (view) => (
    <TotalRow view={view} sends={false} confirms={counterLacksConfirm(view.layout)} style={styles.fill} />
  ),
  send: (view) => <SubmitPiece view={view} style={styles.tile} />,
  keypad: (view) => <KeypadPiece view={view} fill />,
  courses: ({ renderCourses }) => renderCourses('column'),
};

interface ButtonTilesProps {
  buttons: readonly Placed<RegisterButtonNode>[];
  actions: RegisterActionsFeed;
}

/** Those that do nothing for this operator and order leave their place empty. */
const ButtonTiles = memo(function ButtonTiles({ buttons, ...props }: ButtonTilesProps) {
  const actions = useRegisterActions(props.actions);
  return buttons.map(({ piece: { button, h }, box }) => {
    const action = isSubmitVariant(button.id) ? undefined : actions[button.id];
    return (
      action && (
        <RegisterButtonTile
          key={button.id}
          button={button}
          action={action}
          look={registerButtonSize(h)}
          style={[styles.tile, placeOf(box)]}
        />
      )
    );
  });
});

const styles = StyleSheet.create({
  fill: { flex: 1 },
  piece: { overflow: 'hidden' },
  panel: { borderWidth: stroke.thin, borderColor: colors.border, borderRadius: shape.tile },
  /** On a low screen a cell may be lower than a tile wants to be, and none may reach over its neighbour. */
  tile: { flex: 1, minWidth: 0, minHeight: 0 },
});
