import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import type { CatalogModifierGroup, CatalogModifierOption } from '../../../store/catalogue/records';
import { Stack } from '../../../ui/kit/layout/stack';
import { PosText } from '../../../ui/kit/text/pos-text';
import { spacing } from '../../../ui/kit/theme';
import { unitsOf, type ModifierDraft } from '../modifier-draft';
import { groupCaption, isMultiChoiceGroup } from '../modifier-limits';
import type { ModifierSession } from '../modifier-session';
import { ChoiceTile } from './choice-tile';
import { StepButton, StepCount } from './option-steps';

interface OptionGroupProps {
  session: ModifierSession;
  draft: ModifierDraft;
  group: CatalogModifierGroup;
  options: readonly CatalogModifierOption[];
  narrow: boolean;
}

export function OptionGroup({ session, draft, group, options, narrow }: OptionGroupProps) {
  const isMulti = isMultiChoiceGroup(group);
  const OptionTile = isMulti ? CountedOption : SingleOption;
  return (
    <Stack>
      <View style={styles.head}>
        <PosText weight="medium" style={styles.name}>
          {group.name}
        </PosText>
        <PosText variant="caption" tone="muted">
          {groupCaption(group)}
        </PosText>
      </View>
      <View style={narrow ? styles.column : styles.tiles}>
        {options.map((option) => (
          <OptionTile
            key={option.id}
            {...{ session, group, option, narrow }}
            units={unitsOf(draft, option.id)}
            reason={isMulti ? session.addReason(group, option) : session.chooseReason(group, option)}
          />
        ))}
      </View>
    </Stack>
  );
}

interface OptionProps {
  session: ModifierSession;
  group: CatalogModifierGroup;
  option: CatalogModifierOption;
  narrow: boolean;
  units: number;
  /** Why it can't be chosen, or not once more. */
  reason: string | undefined;
}

/** As many as the group takes. */
const CountedOption = memo(function CountedOption({ session, group, option, narrow, units, reason }: OptionProps) {
  const { name, priceCents } = option;
  const add = () => session.add(group, option);
  return (
    <ChoiceTile {...{ name, priceCents, narrow }} chosen={units > 0} onPress={add}>
      <View style={styles.stepper}>
        {units > 0 && (
          <StepButton
            label={units === 1 ? `Togli ${name}` : `Una «${name}» in meno`}
            icon={units === 1 ? 'trash-2' : 'minus'}
            onPress={() => session.take(option)}
          />
        )}
        {units > 0 && <StepCount>{units}</StepCount>}
        <StepButton label={`Aggiungi ${name}`} icon="plus" disabledReason={reason} onPress={add} />
      </View>
    </ChoiceTile>
  );
});

/** One of the group at a time. */
const SingleOption = memo(function SingleOption({ session, group, option, narrow, units, reason }: OptionProps) {
  const { name, priceCents } = option;
  const chosen = units > 0;
  return (
    <ChoiceTile
      {...{ name, priceCents, narrow, chosen }}
      disabledReason={chosen ? undefined : reason}
      onPress={() => session.choose(group, option)}
    >
      {chosen && <StepButton label={`Togli ${name}`} icon="trash-2" onPress={() => session.take(option)} />}
    </ChoiceTile>
  );
});

const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'baseline', gap: spacing.sm },
  name: { flexShrink: 1 },
  tiles: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm },
  column: { gap: spacing.sm },
  stepper: { flexDirection: 'row', alignItems: 'center' },
});
