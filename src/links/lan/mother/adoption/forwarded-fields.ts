import { SalesChannel } from '../../../../api/schema-enums';
import { isText, listOf, orNull } from '../../../../domain/json-shape';
import { MAX_ORDER_CENTS } from '../../../../domain/money/cents';
import { isOrderItemRepresentable } from '../../../../domain/money/vat-basis-points';

/** What a handheld sent isn't what its kind of command is made of. */
export class InvalidForwardedCommand extends Error {
  override readonly name = 'InvalidForwardedCommand';
}

export type Variables = Readonly<Record<string, unknown>>;

const reader =
  <Value>(isValid: (value: unknown) => boolean, problem: string) =>
  (variables: Variables, member: string): Value => {
    if (!isValid(variables[member])) throw new InvalidForwardedCommand(`${member} ${problem}`);
    return variables[member] as Value;
  };

/** What the cloud could hold: anything else would stop the table's queue, and its page could add nothing up. */
const isWithin = (least: number) => (value: unknown) =>
  Number.isSafeInteger(value) && (value as number) >= least && (value as number) <= MAX_ORDER_CENTS;
export const isPrice = isWithin(0);
export const isVatRate = (value: unknown) => typeof value === 'number' && isOrderItemRepresentable(value);

export const textIn = reader<string>(isText, 'is not a string');
export const integerIn = reader<number>(Number.isSafeInteger, 'is not an integer');
export const quantityIn = reader<number>(isWithin(1), 'is not a quantity');
export const peopleIn = reader<number>(isWithin(0), 'is not a number of people');
export const priceIn = reader<number>(isPrice, 'is not a price');
export const vatRateIn = reader<number>(isVatRate, 'is not a VAT rate');
export const channelIn = reader<SalesChannel>(
  (value) => Object.values<unknown>(SalesChannel).includes(value),
  'is not a sales channel',
);
export const textOrNullIn = reader<string | null>(orNull(isText), 'is not a string or null');
export const textsIn = reader<string[]>(listOf(isText), 'is not a list of strings');

/** For a member that may be left out. */
export const ifGiven = <Value>(
  read: (variables: Variables, member: string) => Value,
  variables: Variables,
  member: string,
): Value | undefined => (variables[member] === undefined ? undefined : read(variables, member));

/** The one member that is there of several that exclude each other. */
export function onlyOneOf<Member extends string>(
  variables: Variables,
  members: readonly Member[],
  problem: string,
): Member {
  const [given, ...others] = members.filter((member) => variables[member] !== undefined);
  if (given === undefined || others.length > 0) throw new InvalidForwardedCommand(problem);
  return given;
}
