import { keypadBlockText, ruleText } from '../../sync/refusals/rule-text';

/** Why nothing can be written on the order in front; undefined when it can. */
export function railOffReason(canWrite: boolean, isOpen: boolean): string | undefined {
  if (!canWrite) return keypadBlockText('no_write_permission');
  return isOpen ? undefined : ruleText('order_not_open');
}
