import { useMemo, useState } from 'react';
import { View, StyleSheet } from 'react-native';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { PosTextInput } from '../../../ui/kit/controls/pos-text-input';
import { Field } from '../../../ui/kit/forms/field';
import { PosText } from '../../../ui/kit/text/pos-text';
import { spacing } from '../../../ui/kit/theme';
import { useTill } from '../../../ui/navigation/till';
import type { ModifierGroupTarget } from '../access/edit-target';
import { useIdOf } from '../access/use-id-of';
import { CardFrame } from '../card/card-frame';
import { OFFLINE } from '../rules/off-reasons';
import { DeleteDialog } from './editor/delete-dialog';
import { NOTHING_TO_SAVE } from './editor/modifier-group-form';
import { OptionList } from './editor/option-list';
import { PickDialog } from './editor/pick-dialog';
import { PICKS, type Pick } from './editor/picks';
import { PlaceDialog } from './editor/place-dialog';
import { PricingField } from './editor/pricing-field';
import { ReachField } from './editor/reach-field';
import { SelectRange } from './editor/select-range';
import { useModifierGroupForm, type ModifierGroupHost } from './editor/use-modifier-group-form';
import { loadModifierSource, reachNamesOf } from './source/modifier-source';

interface ModifierGroupEditorProps extends ModifierGroupHost {
  target: ModifierGroupTarget;
  /** A window over a narrow register, instead of a card beside the menu. */
  dialog?: boolean;
}

type Overlay = Pick | 'delete' | 'places';

/** Every target has an editor of its own: nothing chosen for one may show on the next. */
export const ModifierGroupEditor = (props: ModifierGroupEditorProps) => (
  <Editor key={useIdOf(props.target)} {...props} />
);

function Editor({ target, dialog = false, ...host }: ModifierGroupEditorProps) {
  const { locationId } = useTill();
  const { online, onClose } = host;
  const form = useModifierGroupForm(target, host);
  const { saved, draft, source, busy, error, reason, change } = form;
  const [overlay, setOverlay] = useState<Overlay | null>(null);
  const close = () => setOverlay(null);
  const open = (wanted: Overlay) => {
    if (online && !busy && source.data) setOverlay(wanted);
  };

  const names = useMemo(() => reachNamesOf(source.data), [source.data]);
  const prices = useMemo(
    () => new Map(source.data?.products.map(({ id, priceCents }) => [id, priceCents])),
    [source.data],
  );
  const isNew = saved.id === null;
  const field = { draft, change, offReason: online ? undefined : OFFLINE };
  const isQuiet = busy || !online || reason === NOTHING_TO_SAVE;
  return (
    <>
      <CardFrame
        dialog={dialog}
        visible={overlay === null}
        wide
        place="Gruppo di modificatori"
        title={isNew ? 'Nuovo gruppo' : saved.name}
        status={(!isQuiet && reason) || ''}
        saveLabel="Salva gruppo"
        saveReason={reason}
        error={error}
        onSave={() => void form.save()}
        onClose={onClose}
        footer={
          !isNew && (
            <PosButton
              label={online ? 'Elimina gruppo' : 'Elimina gruppo (serve la rete)'}
              variant="outlined"
              color="error"
              onPress={() => {
                if (online && !busy) setOverlay('delete');
              }}
            />
          )
        }
      >
        {!online && <PosText tone="muted">Serve la rete: i modificatori non si cambiano offline.</PosText>}
        {online && source.status === 'error' && (
          <View style={styles.unread}>
            <PosText tone="danger">Non riesco a leggere i prodotti della sede.</PosText>
            <PosButton
              label="Riprova"
              variant="outlined"
              color="neutral"
              onPress={() => void loadModifierSource(locationId)}
            />
          </View>
        )}
        <Field label="Nome" tone="muted">
          <PosTextInput
            accessibilityLabel="Nome"
            placeholder="Nome del gruppo"
            value={draft.name}
            editable={online && !busy}
            onChangeText={(name) => change((before) => ({ ...before, name }))}
          />
        </Field>
        <SelectRange {...field} />
        <PricingField {...field} />
        <OptionList
          {...field}
          online={online}
          names={names}
          priceOf={(productId) => prices.get(productId) ?? null}
          onAdd={() => open('option')}
        />
        <ReachField {...field} online={online} names={names} onAdd={() => open('places')} />
      </CardFrame>
      <PlaceDialog visible={overlay === 'places'} draft={draft} onChoose={setOverlay} onClose={close} />
      <PickDialog
        pick={overlay === 'places' || overlay === 'delete' ? null : overlay}
        source={source.data}
        draft={draft}
        onPick={(pick, id) => {
          change((before) => PICKS[pick].take(before, id));
          close();
        }}
        onClose={close}
      />
      <DeleteDialog
        visible={overlay === 'delete'}
        name={draft.name}
        onDelete={() => void form.remove().then(close)}
        onClose={close}
      />
    </>
  );
}

const styles = StyleSheet.create({ unread: { alignItems: 'flex-start', gap: spacing.sm } });
