import { useState } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import { authorize } from '../../accounts/authorize/authorize';
import { removalIsProtected } from '../../accounts/authorize/protected-changes';
import { counted } from '../../domain/counted';
import { listCourseMarkers, type CourseMarkerSummary } from '../../domain/order-lines/courses';
import { atTime } from '../../domain/time/clock-time';
import { log } from '../../platform/log';
import { readCourseMarkers } from '../../store/catalogue/readers/menus';
import { OPEN_ORDER_STATUS, readOrder, resolveOrderId } from '../../store/orders/work-order';
import { readItem, readItems } from '../../store/orders/work-order-item';
import { doAddCourse, type CourseProduct } from '../../sync/gestures/courses/add-course';
import { doRemoveOrderItem } from '../../sync/gestures/lines/remove-item';
import { withSigner } from '../../sync/outbox/queue/enqueue';
import { pendingKinds } from '../../sync/outbox/queue/outbox-queries';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { useMovedRowsShield } from '../../ui/kit/double-tap-shield';
import { Row } from '../../ui/kit/layout/row';
import { Stack } from '../../ui/kit/layout/stack';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, spacing, stroke } from '../../ui/kit/theme';
import { useTill } from '../../ui/navigation/till';
import { useIsShown } from '../../ui/use-is-shown';
import { railOffReason } from '../layouts/rail-off-reason';
import { numberedCourseNames, PLAIN_COURSE_NAME, toCourseEntryLine } from './course-entries';

interface CourseDialogProps {
  orderId: string;
  visible: boolean;
  /** Whether the register may write on the order. */
  canWrite: boolean;
  onDismiss(): void;
  /** For whoever has changed the order. */
  onChanged(): void;
  /** Comes after the dialog was dismissed. */
  onSendCourse(courseItemId: string): void;
}

/** Adds a course to the order, and shows those that it has. */
export function CourseDialog({ visible, onDismiss, ...courses }: CourseDialogProps) {
  return (
    <PosDialog
      visible={visible}
      title="Segue"
      onDismiss={onDismiss}
      cancel={<PosButton label="Chiudi" variant="outlined" color="neutral" onPress={onDismiss} />}
    >
      <Courses {...courses} onDismiss={onDismiss} />
    </PosDialog>
  );
}

const PLAIN_COURSE = { label: `Aggiungi «${PLAIN_COURSE_NAME}»`, course: null };
const NOTHING_YET = 'Nessun tempo. Aggiungine uno qui sopra, poi continua a battere i piatti che vengono dopo.';

function Courses({ orderId, canWrite, onDismiss, onChanged, onSendCourse }: Omit<CourseDialogProps, 'visible'>) {
  const { db } = useTill();
  const [failure, setFailure] = useState<string | null>(null);
  const isShown = useIsShown();
  const order = readOrder(db, orderId);
  const offReason = railOffReason(canWrite, order?.status === OPEN_ORDER_STATUS);
  const configured = order ? readCourseMarkers(db, order.locationId) : [];
  const offered =
    configured.length === 0
      ? [PLAIN_COURSE]
      : configured.map(({ id, name }) => ({ label: name, course: { productId: id, name } }));
  const markers = listCourseMarkers(readItems(db, orderId).map(toCourseEntryLine));

  const names = numberedCourseNames(markers);
  const shieldOf = useMovedRowsShield(markers.map(({ itemId }) => itemId));

  /** The cloud may have renamed the order since it was drawn. */
  const attempt = (logged: string, sentence: string, write: (orderId: string) => void): boolean => {
    try {
      write(resolveOrderId(db, orderId) ?? orderId);
    } catch (error) {
      log.error(logged, error);
      setFailure(sentence);
      return false;
    }
    setFailure(null);
    onChanged();
    return true;
  };
  const add = (course: CourseProduct | null) => {
    const sentence = 'Non è stato possibile aggiungere il «segue»: riprova.';
    if (attempt('cassa: «segue» non aggiunto', sentence, (id) => void doAddCourse(db, id, course))) onDismiss();
  };
  /** The dishes stay, and fall to the course before. */
  const removeMarker = async (itemId: string) => {
    const marker = readItem(db, itemId);
    const isProtected = marker !== null && removalIsProtected(marker.status);
    const request = { gesture: 'removeFired', locationId: order?.locationId, subject: marker?.name } as const;
    const signer = isProtected ? await authorize(request) : null;
    if (isProtected && (signer === null || !isShown.current)) return;
    attempt('cassa: «segue» non tolto', 'Non è stato possibile togliere il «segue»: riprova.', (id) =>
      withSigner(signer, () => doRemoveOrderItem(db, { orderId: id, itemId })),
    );
  };

  return (
    <Stack gap="md">
      <Row wrap>
        {offered.map(({ label, course }) => (
          <PosButton
            key={course?.productId ?? label}
            label={label}
            variant="outlined"
            disabledReason={offReason}
            onPress={() => add(course)}
          />
        ))}
      </Row>
      {failure !== null && <PosText tone="danger">{failure}</PosText>}
      <PosText weight="medium" accessibilityRole="header">
        I tempi di questo ordine
      </PosText>
      {markers.length === 0 && <PosText tone="muted">{NOTHING_YET}</PosText>}
      {markers.map((marker, index) => (
        <CourseRow
          key={marker.itemId}
          {...{ marker, offReason }}
          name={names[index]!}
          moved={shieldOf(marker.itemId)}
          onRemove={() => void removeMarker(marker.itemId)}
          onSend={() => {
            onDismiss();
            onSendCourse(marker.itemId);
          }}
        />
      ))}
      {pendingKinds(db, orderId).includes('sendOrderCourse') && (
        <PosText variant="caption" tone="muted">
          Annuncio richiesto: partirà quando la cassa torna in linea.
        </PosText>
      )}
    </Stack>
  );
}

interface CourseRowProps {
  name: string;
  marker: CourseMarkerSummary;
  /** Why nothing can be done with it. */
  offReason: string | undefined;
  /** Keeps taps off a course that has just come under the finger by itself. */
  moved: ViewStyle | undefined;
  onRemove(): void;
  onSend(): void;
}

function CourseRow({ name, marker, offReason, moved, onRemove, onSend }: CourseRowProps) {
  const { itemCount, printedAt } = marker;
  return (
    <View style={[styles.course, moved]}>
      <View style={styles.texts}>
        <PosText weight="medium" numberOfLines={1}>
          {name}
        </PosText>
        <PosText variant="caption" tone="muted">
          {counted(itemCount, 'riga in questo tempo', 'righe in questo tempo')}
          {printedAt !== null && ` · annuncio richiesto ${atTime(printedAt)}`}
        </PosText>
      </View>
      <PosButton
        label="Togli il separatore"
        variant="outlined"
        color="neutral"
        disabledReason={offReason}
        onPress={onRemove}
      />
      <PosButton label="Manda" disabledReason={offReason} onPress={onSend} />
    </View>
  );
}

const styles = StyleSheet.create({
  course: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    gap: spacing.sm,
    paddingTop: spacing.sm,
    borderTopWidth: stroke.thin,
    borderColor: colors.hairline,
  },
  texts: { flexGrow: 1, flexBasis: 180 },
});
