import { memo, useEffect, useRef, type ReactNode } from 'react';
import { StyleSheet, View, type ScrollViewInstance, type ViewStyle } from 'react-native';
import { useSafeAreaInsets, type EdgeInsets } from 'react-native-safe-area-context';
import { KeyboardBar, KeyboardRoom, onKeyboard } from '../../../platform/keyboard';
import { PosIconButton } from '../controls/pos-icon-button';
import { useDoubleTapShield, useUnreadShield } from '../double-tap-shield';
import { useIsLow, useIsPhone } from '../screen-class';
import type { FormProblem } from '../forms/form-problem';
import { FormScroll } from '../forms/form-scroll';
import { DIALOG_ICON_DP, DIALOG_WIDTH_DP, MIN_TARGET_DP } from '../sizes';
import type { IconName } from '../text/icon-glyphs';
import { PosIcon, type PosIconTone } from '../text/pos-icon';
import { PosText } from '../text/pos-text';
import { colors, fontSize, line, radius, spacing } from '../theme';
import { Cued } from './cued-scroll';
import { dialogButtonsLayout, labelsOf, type DialogButtonsLayout } from './dialog-buttons';
import { useOverParent } from './over-parent';
import { Panel } from './panel';
import { PosModal } from './pos-modal';
import { PosVeil } from './pos-veil';
import { useTypingRoom } from './typing-room';

export type PosDialogProps = {
  visible: boolean;
  title: string;
  text?: string | null;
  icon?: { name: IconName; tone: PosIconTone };
  /** What the back button does. A dialog never closes itself, and a tap beside it does nothing. */
  onDismiss?: () => void;
  /** The window is gone, where the platform tells. */
  onHidden?: () => void;
  children?: ReactNode;
  actions?: ReactNode;
  /** What is wrong, said beside the buttons: a sentence, or one about a part of the form. */
  problem?: FormProblem | string | null;
  /** The way out: an outlined neutral "Annulla" or "Chiudi". */
  cancel?: ReactNode;
  size?: 'default' | 'wide';
  /** The widest it gets, in place of the size's. */
  width?: number;
  /** Off for a body that scrolls by itself. */
  scrollable?: boolean;
  /** Puts a chevron before the title. */
  onBack?: () => void;
  /** Leaves only the body, at the top of the window, while the keyboard needs the rest. */
  compact?: boolean;
  headerActions?: ReactNode;
  /** Names what the dialog shows now, where one question takes the place of another right under the finger. */
  page?: string;
  /** Drawn over its parent instead of in a window of its own, for a dialog on top of another window. */
  inline?: boolean;
};

const SIZE_DP = { default: DIALOG_WIDTH_DP, wide: 900 };
const KEYBOARD_CLEARANCE_DP = 42;

export function PosDialog(dialog: PosDialogProps) {
  const { visible, title, inline = false, onDismiss, onHidden } = dialog;
  if (inline) {
    return visible ? <DialogOverParent {...dialog} /> : null;
  }
  return (
    <PosModal
      visible={visible}
      accessibilityLabel={title}
      animationType="fade"
      transparent
      statusBarTranslucent
      navigationBarTranslucent
      onRequestClose={onDismiss}
      onDismiss={onHidden}
    >
      <DialogWindow {...dialog} />
    </PosModal>
  );
}

function DialogOverParent(dialog: PosDialogProps) {
  return (
    <View
      ref={useOverParent()}
      role="dialog"
      aria-modal
      aria-label={dialog.title}
      tabIndex={-1}
      style={StyleSheet.absoluteFill}
    >
      <DialogWindow {...dialog} />
    </View>
  );
}

/** Keeps its last look while it fades out, though its owner has forgotten by then what it was about. */
const DialogWindow = memo(DialogContent, (_before, { visible }) => !visible);

function DialogContent({
  title,
  text,
  icon,
  children,
  actions,
  problem,
  cancel,
  size = 'default',
  width = SIZE_DP[size],
  scrollable = true,
  onBack,
  compact = false,
  headerActions,
  inline,
  // A window of its own brings its shield.
  page = inline ? 'dialog' : undefined,
}: PosDialogProps) {
  const isPhone = useIsPhone();
  const isLow = useIsLow();
  const shield = useDoubleTapShield(page ?? null, null);
  const problemText = typeof problem === 'string' ? problem : problem?.text;
  // Nobody answers a question that has become another one under their finger.
  const unread = useUnreadShield([title, text, problemText, labelsOf(actions), labelsOf(cancel)].join('\n'));
  const insets = useSafeAreaInsets();
  const hasBody = Boolean(children);
  const { room, onLayout } = useTypingRoom(hasBody);
  const body = useRef<ScrollViewInstance>(null);
  useEffect(() => {
    if (!compact) return;
    const toTop = () => body.current?.scrollTo({ y: 0, animated: false });
    toTop();
    return onKeyboard('shown', toTop);
  }, [compact]);

  return (
    <>
      <KeyboardRoom clearance={KEYBOARD_CLEARANCE_DP}>
        <PosVeil
          onLayout={onLayout}
          style={[styles.scrim, compact && styles.compactScrim, clearOf(insets, compact || isLow || !room.head)]}
        >
          <Panel
            padded={false}
            style={[
              styles.panel,
              isPhone && styles.phonePanel,
              isLow && styles.lowPanel,
              { maxWidth: compact ? '100%' : width },
              shield,
              unread,
            ]}
          >
            {!compact && (room.head || headerActions) && (
              <Head {...{ title, text, icon, onBack, headerActions, hasBody, isPhone, isLow }} />
            )}
            {scrollable ? (
              <Cued style={styles.body}>
                {(heard) => (
                  <FormScroll
                    ref={body}
                    problem={typeof problem === 'string' ? null : problem}
                    follow={!compact}
                    clearance={KEYBOARD_CLEARANCE_DP}
                    keyboardShouldPersistTaps="handled"
                    style={styles.body}
                    {...heard}
                  >
                    {children}
                  </FormScroll>
                )}
              </Cued>
            ) : (
              <View style={styles.body}>{children}</View>
            )}
            {problemText && (
              <PosText accessibilityRole="alert" tone="danger" style={styles.problem}>
                {problemText}
              </PosText>
            )}
            {(actions || cancel) && room.buttons && <Buttons {...{ actions, cancel, isPhone, isLow }} />}
          </Panel>
        </PosVeil>
      </KeyboardRoom>
      <KeyboardBar colors={KEYBOARD_BAR} />
    </>
  );
}

/** The scrim lies under the system bars too, but a tall panel must not. */
function clearOf({ top, bottom, left, right }: EdgeInsets, tight: boolean): ViewStyle {
  const margin = tight ? spacing.sm : spacing.lg;
  return {
    paddingTop: Math.max(margin, top),
    paddingBottom: Math.max(margin, bottom),
    paddingLeft: Math.max(margin, left),
    paddingRight: Math.max(margin, right),
  };
}

interface WindowClass {
  isPhone: boolean;
  isLow: boolean;
}

type HeadProps = Pick<PosDialogProps, 'title' | 'text' | 'icon' | 'onBack' | 'headerActions'> &
  WindowClass & { hasBody: boolean };

function Head({ title, text, icon, onBack, headerActions, hasBody, isPhone, isLow }: HeadProps) {
  const hasBack = onBack !== undefined && !headerActions;
  return (
    <View
      style={[
        styles.head,
        isLow && styles.lowHead,
        !hasBody && styles.onlyHead,
        text == null && styles.titleBesideIcon,
      ]}
    >
      {icon && (
        <View style={[styles.icon, { backgroundColor: ICON_WASH[icon.tone] }]}>
          <PosIcon name={icon.name} tone={icon.tone} size="title" />
        </View>
      )}
      <View style={styles.texts}>
        <View style={[styles.titleRow, hasBack && styles.backRow]}>
          {hasBack && <PosIconButton icon="chevron-left" label="Indietro" tone="default" onPress={onBack} />}
          <PosText accessibilityRole="header" weight="medium" style={[styles.title, isPhone && styles.phoneTitle]}>
            {title}
          </PosText>
          {headerActions}
        </View>
        {text != null && (
          <PosText tone="muted" style={styles.text}>
            {text}
          </PosText>
        )}
      </View>
    </View>
  );
}

/** In one tree, or a device that is turned would close what a button has opened. */
function Buttons({ actions, cancel, isPhone, isLow }: Pick<PosDialogProps, 'actions' | 'cancel'> & WindowClass) {
  const layout = dialogButtonsLayout(isPhone, actions, Boolean(cancel));
  const { row, box } = BUTTONS[layout];
  const isStacked = layout === 'stacked';
  return (
    <View style={[row, isLow && styles.lowButtons]}>
      {(cancel || !isStacked) && <View style={layout === 'split' && box}>{cancel}</View>}
      {actions && <View style={box}>{actions}</View>}
    </View>
  );
}

const ICON_WASH: Partial<Record<PosIconTone, string>> = {
  danger: colors.dangerSoft,
  primary: colors.primaryWash,
  warning: colors.warningSoft,
  success: colors.successSoft,
};

const KEYBOARD_BAR = {
  primary: colors.primary,
  disabled: colors.muted,
  background: colors.background,
  ripple: colors.border,
};

const styles = StyleSheet.create({
  scrim: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.scrim,
  },
  compactScrim: { justifyContent: 'flex-start' },
  panel: { width: '100%', maxHeight: '100%', padding: spacing.lg, borderWidth: 0 },
  phonePanel: { padding: 20 },
  lowPanel: { padding: spacing.md },
  head: { flexDirection: 'row', alignItems: 'flex-start', gap: spacing.md, marginBottom: spacing.md, flexShrink: 0 },
  lowHead: { marginBottom: spacing.sm },
  onlyHead: { marginBottom: 0 },
  titleBesideIcon: { alignItems: 'center' },
  icon: {
    width: DIALOG_ICON_DP,
    height: DIALOG_ICON_DP,
    borderRadius: radius.sm,
    alignItems: 'center',
    justifyContent: 'center',
  },
  texts: { flex: 1 },
  titleRow: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  backRow: { gap: spacing.xs, marginLeft: -spacing.sm },
  title: { flex: 1, fontSize: fontSize.dialogTitle, lineHeight: line(fontSize.dialogTitle) },
  phoneTitle: { fontSize: fontSize.title, lineHeight: line(fontSize.title) },
  text: { marginTop: spacing.sm, fontSize: fontSize.label, lineHeight: line(fontSize.label) },
  body: { flexGrow: 0, flexShrink: 1 },
  problem: { marginTop: spacing.md, flexShrink: 0 },
  // The way out comes last, under the thumb.
  stack: { flexDirection: 'column-reverse', marginTop: spacing.lg, gap: spacing.sm },
  stacked: { gap: spacing.sm },
  buttons: {
    flexDirection: 'row',
    justifyContent: 'space-between',
    gap: spacing.sm,
    minHeight: MIN_TARGET_DP,
    marginTop: spacing.lg,
  },
  lowButtons: { marginTop: spacing.md },
  half: { flex: 1 },
  actions: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'flex-end', gap: spacing.sm, flexShrink: 1 },
});

const BUTTONS: Record<DialogButtonsLayout, Record<'row' | 'box', ViewStyle>> = {
  split: { row: styles.buttons, box: styles.half },
  stacked: { row: styles.stack, box: styles.stacked },
  sideBySide: { row: styles.buttons, box: styles.actions },
};
