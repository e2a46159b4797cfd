import type { RemoteWork } from '../../../../../api/operations/works/works';
import { workTitle, workTitleParts } from '../../../../../domain/works/labels/work-labels';
import { PosTextInput } from '../../../../../ui/kit/controls/pos-text-input';
import { PosText } from '../../../../../ui/kit/text/pos-text';
import { Field } from '../../../../planning/form/field';
import { StartTextInput } from '../../../../planning/form/start-text-input';
import type { SectionAccess } from '../../../actions/section-access';
import { EditFooter } from '../../section-kit/edit-footer';
import { Labeled } from '../../section-kit/labeled';
import { SectionCard, type OnSectionLayout } from '../../section-kit/section-card';
import type { SectionEdit } from '../../section-kit/section-edit';
import { useSectionEditor } from './use-section-editor';
import { lavoroDirty, lavoroDraft, lavoroPatch } from './work-patches';

export const TITLE = 'Titolo';
export const INSTRUCTIONS = "Che cosa c'è da fare";
const PERFORMED = "Cos'è stato fatto";

interface LavoroEditorProps {
  work: RemoteWork;
  access: SectionAccess['lavoro'];
  edit: SectionEdit;
}

export function LavoroSection({ onLayout, ...editor }: LavoroEditorProps & { onLayout: OnSectionLayout }) {
  const { work, edit } = editor;
  const { title, description } = workTitleParts(work);
  return (
    <SectionCard
      title="Lavoro"
      onLayout={onLayout}
      onEdit={edit.onStart}
      editor={edit.editing && <LavoroEditor {...editor} />}
    >
      <Labeled label={TITLE}>
        <PosText weight="bold">{title || workTitle(work)}</PosText>
      </Labeled>
      <LabeledText label={INSTRUCTIONS} text={description} />
      <LabeledText label={PERFORMED} text={work.performedWork} />
    </SectionCard>
  );
}

export const LabeledText = ({ label, text }: { label: string; text: string | null }) => (
  <Labeled label={label}>{text?.trim() ? <PosText>{text}</PosText> : <PosText tone="muted">—</PosText>}</Labeled>
);

function LavoroEditor({ work, access, edit }: LavoroEditorProps) {
  const { draft, change, footer } = useSectionEditor({
    edit,
    open: () => ({ from: lavoroDraft(work), draft: lavoroDraft(work) }),
    isDirty: lavoroDirty,
    patchOf: (from, to) => lavoroPatch(from, to, access),
  });
  return (
    <>
      {access.instructions && (
        <>
          <TitleField
            value={draft.title}
            placeholder="Es. Sostituzione filtro"
            onChange={(title) => change({ title })}
          />
          <LongTextField
            label={INSTRUCTIONS}
            value={draft.description}
            onChange={(description) => change({ description })}
          />
        </>
      )}
      {access.performed && (
        <LongTextField
          label={PERFORMED}
          placeholder="Descrivi cosa hai fatto"
          value={draft.performed}
          onChange={(performed) => change({ performed })}
        />
      )}
      <EditFooter {...footer} />
    </>
  );
}

interface TextFieldProps {
  value: string;
  placeholder?: string;
  onChange: (text: string) => void;
}

export const TitleField = ({ value, placeholder, onChange }: TextFieldProps) => (
  <Field label={TITLE}>
    <StartTextInput accessibilityLabel={TITLE} placeholder={placeholder} value={value} onChangeText={onChange} />
  </Field>
);

export const LongTextField = ({ label, value, placeholder, onChange }: TextFieldProps & { label: string }) => (
  <Field label={label}>
    <PosTextInput
      multiline
      accessibilityLabel={label}
      placeholder={placeholder}
      value={value}
      onChangeText={onChange}
    />
  </Field>
);
