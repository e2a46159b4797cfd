import { useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { StyleSheet, View, type ViewInstance } from 'react-native';
import { graphqlExecutor } from '../../api/execute-graphql';
import { useKeyboardVisible } from '../../ui/kit/keyboard-visible';
import { useObserved } from '../../ui/kit/observed';
import { useIsLow, useIsWide } from '../../ui/kit/screen-class';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../ui/kit/text/pos-text';
import { spacing } from '../../ui/kit/theme';
import { useTill } from '../../ui/navigation/till';
import { wayOut } from '../dialog/stage';
import { StageButton } from '../dialog/stage-button';
import { focusWindowOf } from '../../ui/kit/surfaces/focus-first';
import { AddressPart } from './address/address-part';
import { CustomerPart, NamePart } from './customer-part';
import type { FulfillmentFacts } from './fulfillment-facts';
import {
  FulfillmentForm,
  PICK_ADDRESS,
  type FulfillmentHost,
  type FulfillmentOpened,
  type FulfillmentState,
} from './fulfillment-form';
import { SUB_PAGES } from './sub-pages';
import { TimePart } from './time/time-part';

export interface FulfillmentDialogProps extends Omit<FulfillmentHost, 'db'> {
  /** Shown while there is one. */
  opened: FulfillmentOpened | null;
  /** Why nothing about the order leaves. */
  wedgedReason: string | null;
  /** Somebody is typing; whoever takes the window away calls the function first. Answers what to call when it is over. */
  onTyping(keep: () => boolean): () => void;
  onDismiss(): void;
}

/** Asks who gets an order that leaves the house, how and when. */
export function FulfillmentDialog({ opened, wedgedReason, onTyping, onDismiss, ...register }: FulfillmentDialogProps) {
  const host = { ...register, db: useTill().db };
  const [form, begin] = useState<FulfillmentForm | null>(null);
  if (opened && opened !== form?.opened) begin(new FulfillmentForm(opened, host));
  useLayoutEffect(() => (opened && form ? onTyping(form.keep) : undefined), [opened, form, onTyping]);
  return form && <Window {...{ form, host, wedgedReason, onDismiss }} visible={opened !== null} />;
}

interface WindowProps extends Pick<FulfillmentDialogProps, 'onDismiss' | 'wedgedReason'> {
  form: FulfillmentForm;
  host: FulfillmentHost;
  visible: boolean;
}

function Window({ form, host, wedgedReason, onDismiss, visible }: WindowProps) {
  useLayoutEffect(() => form.serve(host));
  useEffect(() => form.refreshLists(graphqlExecutor), [form]);
  const state = useObserved(form.state);
  const isLow = useIsLow();
  const isWide = useIsWide() || isLow;
  const typing = useTypedIn();
  const content = useRef<ViewInstance>(null);
  useEffect(() => focusWindowOf(content.current), [state.page]);
  if (!visible) return <PosDialog visible={false} title="" />;

  const facts = form.facts();
  if (state.page !== 'main') {
    const { body, ...frame } = SUB_PAGES[state.page]({ form, state, facts });
    return (
      <PosDialog visible title="" problem={state.error} {...frame}>
        <View ref={content}>{body}</View>
      </PosDialog>
    );
  }
  return (
    <PosDialog
      visible
      title={facts.isDelivery ? 'Domicilio' : 'Asporto'}
      size={isWide ? 'wide' : 'default'}
      problem={state.error}
      onDismiss={onDismiss}
      {...(typing.typedIn ? { compact: true } : buttons(form, facts, onDismiss))}
    >
      <View ref={content}>
        <MainPage {...{ form, state, facts, wedgedReason, isWide }} {...typing} />
      </View>
    </PosDialog>
  );
}

function buttons(form: FulfillmentForm, facts: FulfillmentFacts, onDismiss: () => void) {
  const lacksAddress = facts.isDelivery && facts.customer !== null && facts.address === null;
  return {
    actions: <StageButton label="Salva" disabledReason={lacksAddress ? PICK_ADDRESS : null} onPress={form.save} />,
    cancel: wayOut('Chiudi', onDismiss),
  };
}

type Group = 'address' | 'free' | 'search';

/** The part that somebody types in with the soft keyboard, which leaves room for little else. */
function useTypedIn() {
  const [focused, setFocused] = useState<Group | null>(null);
  const leave = (group: Group) => setFocused((last) => (last === group ? null : last));
  const onSearching = useCallback((isSearching: boolean) => {
    if (isSearching) setFocused('search');
    else leave('search');
  }, []);
  const watch = (group: Group) => ({ onFocus: () => setFocused(group), onBlur: () => leave(group) });
  return { typedIn: useKeyboardVisible() ? focused : null, watch, onSearching };
}

interface MainPageProps extends Pick<ReturnType<typeof useTypedIn>, 'onSearching' | 'typedIn' | 'watch'> {
  form: FulfillmentForm;
  state: FulfillmentState;
  facts: FulfillmentFacts;
  wedgedReason: string | null;
  isWide: boolean;
}

function MainPage(page: MainPageProps) {
  const { form, state, facts, wedgedReason, isWide, typedIn, watch, onSearching } = page;
  const { notice } = form.opened;
  // Hidden rather than taken away, so that nothing typed is lost.
  const besides = (group: Group) => typedIn !== null && typedIn !== group && styles.hidden;
  const whileTyping = typedIn !== null && styles.hidden;
  return (
    <View style={[styles.parts, isWide && styles.columns]}>
      <View style={[styles.part, isWide && styles.column]}>
        <View style={[styles.part, whileTyping]}>
          {wedgedReason !== null && <PosText tone="danger">{wedgedReason}</PosText>}
          {notice !== null && <PosText>{notice}</PosText>}
          <PosText weight="medium">Cliente</PosText>
        </View>
        <View style={besides('search')}>
          <CustomerPart {...{ form, state, facts, onSearching }} />
        </View>
        <View style={besides('free')}>
          <NamePart {...{ form, state, facts }} focus={watch('free')} />
        </View>
        {facts.isDelivery && (
          <View style={besides('address')}>
            <AddressPart {...{ form, facts }} draft={state.draft} focus={watch('address')} />
          </View>
        )}
      </View>
      <View style={[isWide && styles.column, whileTyping]}>
        <TimePart schedule={state.draft} clock={facts.clock} onChange={form.edit} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  parts: { gap: spacing.lg },
  columns: { flexDirection: 'row' },
  column: { flex: 1 },
  part: { gap: spacing.sm },
  hidden: { display: 'none' },
});
