import { useState } from 'react';
import { StyleSheet } from 'react-native';
import type { FieldLine } from '../../../domain/works/field-work';
import { quantityText, typedQuantity } from '../../../domain/works/quantities';
import { uomSymbol } from '../../../domain/works/units-of-measure';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { PosTextInput } from '../../../ui/kit/controls/pos-text-input';
import type { FormProblem } from '../../../ui/kit/forms/form-problem';
import { FormPart } from '../../../ui/kit/forms/form-scroll';
import { Row } from '../../../ui/kit/layout/row';
import { Panel } from '../../../ui/kit/surfaces/panel';
import { PosText } from '../../../ui/kit/text/pos-text';
import { spacing } from '../../../ui/kit/theme';
import { draftOf, withEdit, type Edits } from '../edits';
import { compileGestures, runCompileGestures } from '../gestures/compile-gestures';
import { WhichNumber } from '../questions/which-number';
import { StepFrame } from '../step-frame';
import { useTellDirty, type CompileStepProps } from '../step-props';
import { AddServiceDialog } from './add-service-dialog';
import { editsOf, isTypedLine, lineCaption, quantitiesProblem, writtenMeanwhile } from './service-lines';

/** How much of each service was done. */
export function ServicesStep({ work, caps, gestures, onNext, onDirty, ...frame }: CompileStepProps) {
  const [typedEdits, setEdits] = useState<Edits<string>>({});
  const [opened] = useState(work.lines);
  const edits = editsOf(typedEdits, opened, work.lines);
  const [isAdding, setAdding] = useState(false);
  const [problem, setProblem] = useState<FormProblem | null>(null);
  const typed = caps.lines ? work.lines.filter((line) => isTypedLine(work, line)) : [];
  useTellDirty(
    typed.some(({ id }) => Object.hasOwn(edits, id)),
    onDirty,
  );

  function goOn(): void {
    const found = quantitiesProblem(typed, edits);
    setProblem(found);
    if (found) return;
    const quantities = Object.fromEntries(Object.entries(edits).map(([lineId, { to }]) => [lineId, to]));
    runCompileGestures(gestures, work.id, compileGestures(work, { step: 'services', quantities }));
    onNext();
  }

  return (
    <StepFrame
      stepNumber={frame.stepNumber}
      stepCount={frame.stepCount}
      title="Cosa hai fatto e quanto"
      onBack={frame.onBack}
      onNext={goOn}
      problem={problem}
      nextDisabledReason={work.lines.length === 0 ? 'Aggiungi almeno un servizio.' : null}
      // Services come from the cloud: in a cellar the rest can be told first.
      onSkip={work.lines.length === 0 ? onNext : null}
    >
      {work.lines.map((line) => {
        const stored = quantityText(line.quantity);
        const text = draftOf(edits, line.id, stored);
        const change = (to: string) => setEdits(withEdit(edits, line.id, stored, to));
        const quantity = typedQuantity(text, line.uom);
        const theirs = writtenMeanwhile(edits, line);
        return (
          <FormPart key={line.id} name={line.id}>
            <LineCard line={line} caption={lineCaption(work, line)}>
              {typed.includes(line) && (
                <Row center>
                  <PosTextInput
                    keyboardType="decimal-pad"
                    accessibilityLabel={`Quantità di ${line.name}`}
                    value={text}
                    onChangeText={change}
                    style={styles.typed}
                  />
                  {line.uom && <PosText tone="muted">{uomSymbol(line.uom)}</PosText>}
                </Row>
              )}
              {theirs && <PosText tone="warning">{theirs}</PosText>}
              {typed.includes(line) && typeof quantity === 'object' && quantity && (
                <WhichNumber typed={text} readings={quantity} onChoose={change} />
              )}
            </LineCard>
          </FormPart>
        );
      })}
      {caps.lines && (
        <PosButton
          label="Aggiungi"
          leadingIcon="plus"
          color="neutral"
          variant="outlined"
          onPress={() => setAdding(true)}
        />
      )}
      <PosText variant="caption" tone="muted">
        I prezzi qui non si vedono.
      </PosText>
      {isAdding && (
        <AddServiceDialog
          onAdd={({ productId, name, uom }) => {
            gestures.setServiceQuantity({ workId: work.id, productId, quantity: '1', name, uom });
            setAdding(false);
          }}
          onClose={() => setAdding(false)}
        />
      )}
    </StepFrame>
  );
}

interface LineCardProps {
  line: FieldLine;
  caption: string | null;
  children: React.ReactNode;
}

const LineCard = ({ line, caption, children }: LineCardProps) => (
  <Panel style={styles.line}>
    <PosText weight="medium">{line.name}</PosText>
    {caption && (
      <PosText variant="caption" tone="muted">
        {caption}
      </PosText>
    )}
    {children}
  </Panel>
);

const styles = StyleSheet.create({
  line: { gap: spacing.xs },
  typed: { flex: 1, minWidth: 0 },
});
