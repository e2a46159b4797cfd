import type { CourseRemovalBlock } from '../../sync/gestures/courses/remove-course';
import { ruleText } from '../../sync/refusals/rule-text';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { Stack } from '../../ui/kit/layout/stack';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../ui/kit/text/pos-text';
import { dishes } from './send-texts';
import type { CourseActionsTarget } from './use-course-actions-target';

interface CourseActionsDialogProps {
  /** Shown while there is one. */
  target: CourseActionsTarget | null;
  /** Why the register can't write on the order. */
  writeReason?: string;
  /** Each of the three comes after the dialog was dismissed. */
  onAddAnother(): void;
  onSendLast(): void;
  onRemoveLast(): void;
  onDismiss(): void;
}

const REMOVAL_BLOCKS: Record<CourseRemovalBlock, string> = {
  paid: 'Un piatto di questo segue è già pagato: il segue non si elimina.',
  orphans_discount: ruleText('item_change_orphans_discount'),
};

/** What can be done about a kind of course, from a long press on it. */
export function CourseActionsDialog({ target, onDismiss, ...actions }: CourseActionsDialogProps) {
  return (
    <PosDialog
      visible={target !== null}
      title={target?.name ?? ''}
      text={target && courseActionsText(target)}
      page={JSON.stringify(target)}
      onDismiss={onDismiss}
      cancel={<PosButton label="Annulla" variant="outlined" color="neutral" onPress={onDismiss} />}
    >
      {target && <Actions {...actions} target={target} onDismiss={onDismiss} />}
    </PosDialog>
  );
}

const courseActionsText = ({ courseCount, dishCount }: CourseActionsTarget): string =>
  courseCount > 1 ? `${courseCount} segue · l’ultimo ha ${dishes(dishCount)}` : dishes(dishCount);

function Actions(props: CourseActionsDialogProps & { target: CourseActionsTarget }) {
  const { target, writeReason, onAddAnother, onSendLast, onRemoveLast, onDismiss } = props;
  const { name, dishCount, firedCount, removalBlock, addReason } = target;
  const closeAnd = (act: () => void) => () => {
    onDismiss();
    act();
  };
  return (
    <Stack>
      <PosButton
        label={`Aggiungi un altro «${name}»`}
        leadingIcon="plus"
        variant="outlined"
        color="neutral"
        disabledReason={writeReason ?? addReason}
        onPress={closeAnd(onAddAnother)}
      />
      <PosButton
        label={`Vai con l’ultimo «${name}»`}
        leadingIcon="send"
        variant="outlined"
        color="neutral"
        disabledReason={writeReason ?? (dishCount === 0 ? ruleText('course_has_no_items') : undefined)}
        onPress={closeAnd(onSendLast)}
      />
      <PosButton
        label={`Elimina l’ultimo «${name}»${dishCount === 0 ? '' : ` e ${dishes(dishCount)}`}`}
        leadingIcon="trash-2"
        variant="outlined"
        color="error"
        disabledReason={writeReason ?? (removalBlock ? REMOVAL_BLOCKS[removalBlock] : undefined)}
        onPress={closeAnd(onRemoveLast)}
      />
      {firedCount > 0 && (
        <PosText variant="caption" tone="muted">
          di cui {firedCount} già in cucina
        </PosText>
      )}
    </Stack>
  );
}
