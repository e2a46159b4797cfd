import { useLayoutEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { SubmitOptions } from '../../sync/gestures/kitchen/submit-order';
import { ruleText } from '../../sync/refusals/rule-text';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { Row } from '../../ui/kit/layout/row';
import { useIsPhone } from '../../ui/kit/screen-class';
import { SEND_DIALOG_WIDTH_DP } from '../../ui/kit/sizes';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import type { IconName } from '../../ui/kit/text/icon-glyphs';
import { PosText } from '../../ui/kit/text/pos-text';
import { fontSize, line, overlineTracking, spacing } from '../../ui/kit/theme';
import { numberedCourseNames } from '../courses/course-entries';
import type { CourseToSend } from '../courses/course-markers-to-send';
import { courseRowDetail, sendButtons, submitSubtitle, type NewLines, type SendMode } from '../courses/send-texts';
import { SendButton } from './send-mode-button';

export interface SubmitDialogProps extends NewLines {
  visible: boolean;
  firedLineCount: number;
  courseMarkers: readonly CourseToSend[];
  onDismiss(): void;
  onConfirm(choice: SubmitOptions): void;
  onSendCourse(courseItemId: string): void;
}

const ICONS: Record<SendMode, IconName> = { print: 'printer', noprint: 'printer-x', reprint: 'printer-check' };

/** How to send the order, or which course to call. It takes one answer each time it opens, however fast the taps come. */
export function SubmitDialog(props: SubmitDialogProps) {
  const { visible, newLineCount, firedLineCount, courseMarkers, onDismiss, onConfirm, onSendCourse } = props;
  const isPhone = useIsPhone();
  const [asksSheets, askSheets] = useState(false);
  if (asksSheets && !visible) askSheets(false);
  const isAnswered = useRef(false);
  useLayoutEffect(() => {
    if (visible) isAnswered.current = false;
  }, [visible]);

  const answer = (hand: () => void) => {
    if (isAnswered.current) return;
    isAnswered.current = true;
    hand();
  };
  const choose = (mode: SendMode) => {
    if (mode === 'reprint' && newLineCount > 0) askSheets(true);
    else answer(() => onConfirm({ mode }));
  };

  const names = numberedCourseNames(courseMarkers);
  const reprint = (singleSheet: boolean) => answer(() => onConfirm({ mode: 'reprint', singleSheet }));

  if (asksSheets) {
    const back = () => askSheets(false);
    return (
      <PosDialog
        visible={visible}
        title="Un foglio o due?"
        page="sheets"
        onBack={back}
        onDismiss={back}
        cancel={<PosButton label="Due fogli" variant="outlined" color="neutral" onPress={() => reprint(false)} />}
        actions={<PosButton label="Foglio unico" onPress={() => reprint(true)} />}
      >
        {SHEETS}
      </PosDialog>
    );
  }
  return (
    <PosDialog
      visible={visible}
      title="Invia ordine"
      page={`mode ${courseMarkers.map(({ itemId }) => itemId).join()}`}
      text={submitSubtitle(props)}
      width={isPhone ? undefined : SEND_DIALOG_WIDTH_DP}
      onDismiss={onDismiss}
      cancel={<PosButton label="Annulla" variant="outlined" color="neutral" onPress={onDismiss} />}
    >
      <View style={isPhone ? styles.rows : styles.columns}>
        {sendButtons(props, firedLineCount, isPhone).map((spec) => (
          <SendButton
            key={spec.mode}
            spec={spec}
            icon={ICONS[spec.mode]}
            size={isPhone ? 'row' : 'column'}
            onPress={() => choose(spec.mode)}
          />
        ))}
      </View>
      {courseMarkers.length > 0 && (
        <View style={styles.courses}>
          <PosText tone="muted" weight="medium" style={styles.overline}>
            SEGUE
          </PosText>
          {courseMarkers.map((marker, index) => (
            <CourseRow
              key={marker.itemId}
              name={names[index]!}
              marker={marker}
              onSend={() => answer(() => onSendCourse(marker.itemId))}
            />
          ))}
        </View>
      )}
    </PosDialog>
  );
}

function CourseRow({ name, marker, onSend }: { name: string; marker: CourseToSend; onSend: () => void }) {
  const { itemCount, newOutsideCount, printedAt } = marker;
  return (
    <Row center>
      <View style={styles.courseTexts}>
        <PosText weight="medium" numberOfLines={1}>
          {name}
        </PosText>
        <PosText variant="caption" tone="muted">
          {courseRowDetail(itemCount, newOutsideCount, printedAt)}
        </PosText>
      </View>
      <PosButton
        label="Manda segue"
        variant="outlined"
        color="neutral"
        disabledReason={itemCount === 0 ? ruleText('course_has_no_items') : null}
        reasonHidden
        onPress={onSend}
      />
    </Row>
  );
}

const styles = StyleSheet.create({
  rows: { gap: spacing.sm },
  columns: { flexDirection: 'row', gap: spacing.sm },
  courses: { marginTop: spacing.md, gap: spacing.sm },
  overline: { fontSize: fontSize.overline, lineHeight: line(fontSize.overline), letterSpacing: overlineTracking },
  courseTexts: { flex: 1 },
});

const SHEETS = (
  <View style={styles.rows}>
    <PosText>
      <PosText weight="bold">Foglio unico:</PosText> tutto l’ordine su una carta sola — anche i piatti nuovi usciranno
      sotto l’intestazione RISTAMPA.
    </PosText>
    <PosText>
      <PosText weight="bold">Due fogli:</PosText> la ristampa di ciò che c’era, e una comanda normale per i piatti
      nuovi.
    </PosText>
  </View>
);
