import { EDITABLE_KINDS, KIND_LABEL } from '../../../../domain/works/checklists/field-kinds';
import { PosButton } from '../../../../ui/kit/controls/pos-button';
import { Row } from '../../../../ui/kit/layout/row';
import { PosText } from '../../../../ui/kit/text/pos-text';
import { Section } from '../../form/section';
import { KIND_ICON } from './field-icons';

export function AddFieldPanel({ onAdd }: { onAdd: (kind: (typeof EDITABLE_KINDS)[number]) => void }) {
  return (
    <Section title="Aggiungi un campo">
      <Row wrap>
        {EDITABLE_KINDS.map((kind) => (
          <PosButton
            key={kind}
            label={KIND_LABEL[kind]}
            leadingIcon={KIND_ICON[kind]}
            variant="outlined"
            color="neutral"
            onPress={() => onAdd(kind)}
          />
        ))}
      </Row>
      <PosText variant="caption" tone="muted">
        Foto e firma si aggiungono dal web.
      </PosText>
    </Section>
  );
}
