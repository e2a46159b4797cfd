import type { WorkCustomerAddress } from '../../../../../api/operations/works/work-customers';
import type { RemoteWork } from '../../../../../api/operations/works/works';
import { addressLine } from '../../../../../domain/works/labels/work-labels';
import { PosButton } from '../../../../../ui/kit/controls/pos-button';
import { PosText } from '../../../../../ui/kit/text/pos-text';
import { addressChoiceLabel } from '../../../../planning/customers/picker/address-texts';
import { Field } from '../../../../planning/form/field';
import { openMaps } from '../../../contact-links';
import { EditFooter } from '../../section-kit/edit-footer';
import { SectionCard, type OnSectionLayout } from '../../section-kit/section-card';
import type { SectionEdit } from '../../section-kit/section-edit';
import { RadioRow } from './radio-row';
import { useSectionEditor } from './use-section-editor';
import { draftDirty } from './work-patches';

interface DoveEditorProps {
  work: Pick<RemoteWork, 'address' | 'addressId'>;
  /** The customer's. */
  addresses: readonly WorkCustomerAddress[];
  edit: SectionEdit;
}

interface DoveSectionProps extends DoveEditorProps {
  onNotice: (text: string) => void;
  onLayout: OnSectionLayout;
}

export function DoveSection({ onNotice, onLayout, ...editor }: DoveSectionProps) {
  const { work, edit } = editor;
  const line = addressLine(work.address);
  const { postalCode, city, province } = work.address ?? {};
  const town = [postalCode, city, province && `(${province})`].filter(Boolean).join(' ');
  return (
    <SectionCard
      title="Dove"
      onLayout={onLayout}
      onEdit={edit.onStart}
      editor={edit.editing && <DoveEditor {...editor} />}
    >
      <PosText weight="bold">{line ?? 'Nessun indirizzo'}</PosText>
      {town !== '' && <PosText tone="muted">{town}</PosText>}
      {line !== null && (
        <PosButton
          label="Naviga"
          leadingIcon="navigation"
          variant="outlined"
          color="neutral"
          onPress={() => openMaps(line, onNotice)}
        />
      )}
    </SectionCard>
  );
}

function DoveEditor({ work, addresses, edit }: DoveEditorProps) {
  const { draft, change, footer } = useSectionEditor({
    edit,
    open: () => ({ from: { addressId: work.addressId }, draft: { addressId: work.addressId } }),
    isDirty: draftDirty,
    patchOf: (_from, { addressId }) => ({ ok: true, patch: { addressId } }),
  });
  return (
    <>
      <Field label="Indirizzo">
        {addresses.map((address) => (
          <RadioRow
            key={address.id}
            label={addressChoiceLabel(address)}
            on={address.id === draft.addressId}
            onPress={() => change({ addressId: address.id })}
          />
        ))}
      </Field>
      <EditFooter {...footer} />
    </>
  );
}
