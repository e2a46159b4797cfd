import { useMemo, useRef, useState } from 'react';
import { type TextInputInstance, Keyboard, StyleSheet, View } from 'react-native';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { Field } from '../../../ui/kit/forms/field';
import { PosDialog } from '../../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../../ui/kit/text/pos-text';
import { spacing } from '../../../ui/kit/theme';
import type { MenuItemTarget } from '../access/edit-target';
import type { RouteItems } from '../routing/ticket-preview';
import { TicketDialog, TicketField } from '../routing/ticket-field';
import { AT_WORK, OFFLINE, SAVING } from '../rules/off-reasons';
import { PRODUCT_SORT_OPTIONS } from '../rules/product-sorting';
import { CardFrame } from './card-frame';
import type { CardFacts } from './card-facts';
import { ChoiceTiles } from './fields/choice-tiles';
import { ColorField } from './fields/color-field';
import { NameField } from './fields/name-field';
import { PriceField } from './fields/price-field';
import { ShortNameField } from './fields/short-name-field';
import { SimilarProducts, type SimilarProduct } from './fields/similar-products';
import { VatField } from './fields/vat-field';
import { editedProduct, hasEditablePrice, isProductTarget, storedName } from './item-fields';
import { placeReason } from './place-reason';
import { similarFinder } from './similar-to';
import { removalOf, type Removal } from './take-out';
import { useItemForm, type ItemForm } from './use-item-form';

interface ItemCardProps extends CardFacts {
  target: MenuItemTarget;
  dialog: boolean;
  routeItems: RouteItems;
  onOpenSimilar(similar: SimilarProduct): void;
}

const NEW_TITLE: Partial<Record<MenuItemTarget['kind'], string>> = {
  'product-create': 'Nuovo prodotto',
  'category-create': 'Nuova categoria',
};

function placeOf(target: MenuItemTarget): string {
  if (target.kind === 'category-edit') return target.menuName;
  return 'categoryName' in target ? target.categoryName : 'Menu';
}

function statusOf({ busy, reason, dirty }: ItemForm, online: boolean): string {
  if (busy) return '';
  return (online && reason) || (dirty ? 'Modifiche non salvate' : '');
}

/** One product or category while it is made or changed. */
export function ItemCard({ target, dialog, routeItems, onOpenSimilar, ...facts }: ItemCardProps) {
  const { online, onClose } = facts;
  const form = useItemForm(target, facts);
  const { fields, change, busy, capabilities } = form;
  const [question, ask] = useState<'removal' | 'ticket' | null>(null);
  const priceInput = useRef<TextInputInstance>(null);

  const title = NEW_TITLE[target.kind] ?? storedName(target);
  const priced = hasEditablePrice(target);
  const ofProduct = isProductTarget(target);
  const saveReason = busy ? SAVING : form.reason;
  const submit = () => {
    if (saveReason === undefined) void form.save();
    else Keyboard.dismiss();
  };
  const removal = removalOf(target, capabilities);
  return (
    <>
      <CardFrame
        dialog={dialog}
        visible={question === null}
        wide={priced}
        place={placeOf(target)}
        title={title}
        status={statusOf(form, online)}
        saveReason={saveReason}
        error={form.error}
        onSave={() => void form.save()}
        onClose={onClose}
        footer={
          removal ? (
            <PosButton
              label={online ? removal.title : `${removal.title} (serve la rete)`}
              variant="outlined"
              color="error"
              onPress={() => online && ask('removal')}
            />
          ) : (
            target.kind === 'product-edit' &&
            target.linkedHere === false && (
              <PosButton
                label={`Aggiungi a ${target.categoryName}`}
                variant="outlined"
                disabledReason={placeReason(target, facts, busy, capabilities.reorderProducts)}
                onPress={() => form.place(target.product.id)}
              />
            )
          )
        }
      >
        {!online && <PosText tone="muted">Serve la rete: la modifica del menù non si fa offline.</PosText>}
        <View style={styles.names}>
          <NameField
            value={fields.name}
            onChangeText={(name) => change({ name })}
            returnKeyType={priced ? 'next' : 'done'}
            onSubmitEditing={() => (priced ? priceInput.current?.focus() : Keyboard.dismiss())}
          />
          {priced && (
            <PriceField
              ref={priceInput}
              channel={facts.channel}
              priceText={fields.priceText}
              side={fields.side}
              vatPercent={fields.vatPercent}
              onChange={(price) => change({ ...price, priceTouched: true })}
              onSubmit={submit}
              unread={form.unread}
            />
          )}
        </View>
        {target.kind === 'product-create' && online && (
          <Similar {...{ form, facts }} categoryId={target.categoryId} onOpen={onOpenSimilar} />
        )}
        {ofProduct && (
          <ShortNameField
            name={fields.name}
            autoShortName={fields.autoShortName}
            shortName={fields.shortName}
            onChange={change}
          />
        )}
        <ColorField color={fields.color} onChoose={(color) => change({ color })} />
        {target.kind === 'category-edit' && capabilities.reorderProducts && (
          <Field label="Ordina i prodotti per" tone="muted">
            <ChoiceTiles
              choices={PRODUCT_SORT_OPTIONS.map(({ key, label }) => ({ value: key, label }))}
              chosen={null}
              disabledReason={busy ? AT_WORK : online ? undefined : OFFLINE}
              onChoose={form.sortBy}
            />
          </Field>
        )}
        {priced && form.vatRates.length > 0 && (
          <VatField
            rates={form.vatRates}
            percent={fields.vatPercent}
            notice={form.vatNotice}
            onChoose={(vatPercent) => change({ vatPercent })}
          />
        )}
        {(capabilities.editDepartment ? ofProduct : target.kind === 'product-create') && (
          <TicketField roles={fields.roles} canChoose={capabilities.editDepartment} onOpen={() => ask('ticket')} />
        )}
      </CardFrame>
      {/* A card that is a window of its own is gone while this one stands. */}
      {question === 'ticket' && (
        <TicketDialog
          {...facts}
          productId={editedProduct(target)?.id ?? null}
          productName={fields.name.trim() || title}
          roles={fields.roles}
          routeItems={routeItems}
          onClose={() => ask(null)}
          onChange={(roles) => change({ roles })}
        />
      )}
      {removal && (
        <RemovalQuestion
          {...{ removal, busy, online }}
          visible={question === 'removal'}
          onCancel={() => ask(null)}
          onConfirm={() => void form.takeOut(removal).then(() => ask(null))}
        />
      )}
    </>
  );
}

interface SimilarProps {
  form: ItemForm;
  facts: CardFacts;
  categoryId: string;
  onOpen(similar: SimilarProduct): void;
}

function Similar({ form, facts: { source, priceListId }, categoryId, onOpen }: SimilarProps) {
  const find = useMemo(() => source && similarFinder(source, priceListId), [source, priceListId]);
  const found = find?.(form.fields, categoryId, form.capabilities.reorderProducts) ?? [];
  return found.length > 0 && <SimilarProducts found={found} busy={form.busy} onOpen={onOpen} onJoin={form.place} />;
}

interface RemovalQuestionProps {
  removal: Removal;
  visible: boolean;
  busy: boolean;
  online: boolean;
  onCancel(): void;
  onConfirm(): void;
}

const RemovalQuestion = ({ removal, visible, busy, online, onCancel, onConfirm }: RemovalQuestionProps) => (
  <PosDialog
    visible={visible}
    title={removal.title}
    text={removal.message}
    onDismiss={onCancel}
    cancel={<PosButton label="Annulla" variant="outlined" color="neutral" onPress={onCancel} />}
    actions={
      <PosButton
        label="Togli"
        color="error"
        disabledReason={busy ? 'Rimozione in corso' : online ? undefined : OFFLINE}
        onPress={onConfirm}
      />
    }
  />
);

const styles = StyleSheet.create({
  names: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'flex-start', gap: spacing.md },
});
