import { useLayoutEffect, useState, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { formatCents } from '../../domain/money/cents';
import { KeyboardScroll } from '../../platform/keyboard';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { useObserved } from '../../ui/kit/observed';
import { useIsLow } from '../../ui/kit/screen-class';
import { Cued } from '../../ui/kit/surfaces/cued-scroll';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { spacing } from '../../ui/kit/theme';
import { CorrectionPrompt } from './dialog/correction-prompt';
import { DraftList, DraftPreview } from './dialog/draft-pane';
import { LineHead } from './dialog/line-head';
import { ModifierGroups } from './dialog/modifier-groups';
import { ModifierSearchField } from './dialog/modifier-search-field';
import { NoteBox } from './dialog/note-box';
import { draftRows, ingredientMetaByOptionId } from './draft-rows';
import { shouldShowModifierSearch } from './modifier-search';
import { ModifierSession } from './modifier-session';
import type { LineControls, ModifierChoice, ModifierTarget } from './modifier-target';

interface ModifierDialogProps {
  /** Shown while there is one. */
  target: ModifierTarget | null;
  canWrite: boolean;
  /** Somebody is typing; whoever takes the window away asks first whether all of it is kept. */
  onTyping(isKept: () => boolean): () => void;
  onDismiss(): void;
  onConfirm(choice: ModifierChoice): void;
  /** For a line that stands in the order and may be changed. */
  lineControls?: LineControls | null;
  /** For a register that isn't drawn in its wide layout. */
  narrow?: boolean;
}

/** Chooses the modifiers of one dish. */
export function ModifierDialog({ target, onTyping, ...dialog }: ModifierDialogProps) {
  const [session, begin] = useState<ModifierSession | null>(null);
  if (target && target !== session?.target) begin(new ModifierSession(target));
  useLayoutEffect(() => (target && session ? onTyping(session.isSaved) : undefined), [target, session, onTyping]);
  return session && <SessionDialog {...dialog} session={session} visible={target !== null} />;
}

interface SessionDialogProps extends Omit<ModifierDialogProps, 'target' | 'onTyping'> {
  session: ModifierSession;
  visible: boolean;
}

function SessionDialog({
  session,
  visible,
  canWrite,
  onDismiss,
  onConfirm,
  lineControls = null,
  narrow = false,
}: SessionDialogProps) {
  const { target } = session;
  useObserved(session);
  const [asked, askAboutPaper] = useState<ModifierSession | null>(null);
  const isAsking = asked === session;
  const quantity = target.mode === 'new' ? target.line.quantity : (lineControls?.quantity ?? 1);
  const save = () => {
    if (session.saveReason(canWrite)) return;
    if (target.mode === 'existing' && target.isInKitchen()) askAboutPaper(session);
    else onConfirm(session.choice(null));
  };
  return (
    <>
      <PosDialog
        visible={visible && !isAsking}
        title="Gestisci modificatori"
        size="wide"
        scrollable={false}
        onDismiss={onDismiss}
        cancel={<PosButton label="Annulla" variant="outlined" color="neutral" onPress={onDismiss} />}
        actions={
          <PosButton
            label={`Salva · ${formatCents(session.totalCents(quantity))}`}
            disabledReason={session.saveReason(canWrite)}
            onPress={save}
          />
        }
      >
        <Choices {...{ session, canWrite, quantity, narrow }} controls={lineControls} />
      </PosDialog>
      <CorrectionPrompt
        visible={visible && isAsking}
        onDismiss={() => askAboutPaper(null)}
        onAnswer={(printCorrection) => onConfirm(session.choice(printCorrection))}
      />
    </>
  );
}

interface ChoicesProps {
  session: ModifierSession;
  canWrite: boolean;
  quantity: number;
  controls: LineControls | null;
  narrow: boolean;
}

function Choices({ session, canWrite, quantity, controls, narrow }: ChoicesProps) {
  const { draft, note } = session.get();
  const { lineName, product } = session.target;
  const { modifierGroups } = product;
  const [search, setSearch] = useState({ session, query: '' });
  const query = search.session === session ? search.query : '';
  const rows = draftRows(draft, ingredientMetaByOptionId(modifierGroups));
  // On a phone on its side what stands over the choices would leave them no room.
  const isLow = useIsLow();
  const isStacked = narrow && !isLow;
  const head = <LineHead {...{ session, quantity, controls }} />;
  const searchField = shouldShowModifierSearch(modifierGroups) && (
    <ModifierSearchField query={query} onChange={(text) => setSearch({ session, query: text })} />
  );
  const groups = <ModifierGroups {...{ session, draft, query }} narrow={isStacked} />;
  const noteBox = <NoteBox {...{ session, note, canWrite }} />;
  return (
    <View style={[styles.body, narrow && styles.tight]}>
      {!isLow && head}
      {!isLow && searchField}
      {isStacked ? (
        <>
          <Pane>
            {groups}
            {noteBox}
          </Pane>
          <DraftPreview {...{ quantity, lineName, rows, note }} totalCents={session.totalCents(quantity)} />
        </>
      ) : (
        <View style={styles.columns}>
          {/* Comes first, though it stands at the right: a browser puts the cursor into the first field of a window. */}
          <View style={styles.choices}>
            <Pane>
              {isLow && searchField}
              {groups}
            </Pane>
          </View>
          <View style={styles.draft}>
            <Pane>
              {isLow && head}
              <DraftList rows={rows} />
              {noteBox}
            </Pane>
          </View>
        </View>
      )}
    </View>
  );
}

function Pane({ children }: { children: ReactNode }) {
  return (
    <Cued style={styles.pane}>
      {(heard) => (
        <KeyboardScroll
          follow
          clearance={spacing.lg}
          keyboardShouldPersistTaps="handled"
          style={styles.pane}
          contentContainerStyle={styles.content}
          {...heard}
        >
          {children}
        </KeyboardScroll>
      )}
    </Cued>
  );
}

const styles = StyleSheet.create({
  body: { flexShrink: 1, gap: spacing.md },
  tight: { gap: spacing.sm },
  columns: { flexDirection: 'row-reverse', flexShrink: 1, gap: spacing.lg },
  draft: { flex: 3 },
  choices: { flex: 7 },
  pane: { flexGrow: 0, flexShrink: 1 },
  content: { gap: spacing.md },
});
