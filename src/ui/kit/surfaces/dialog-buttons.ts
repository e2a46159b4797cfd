import { Children, isValidElement, type ReactNode } from 'react';

interface Labelled {
  label?: unknown;
  children?: ReactNode;
}

/** What the buttons say. */
export const labelsOf = (buttons: ReactNode): string =>
  Children.toArray(buttons)
    .filter((button) => isValidElement<Labelled>(button))
    .map(({ props }) => (typeof props.label === 'string' ? props.label : labelsOf(props.children)))
    .join();

export type DialogButtonsLayout = 'split' | 'stacked' | 'sideBySide';

/** As long a label as half the dialog of a narrow phone shows whole. */
const SPLIT_LABEL_CHARS = 12;

/**
 * Where there is width the buttons keep their own. A phone gives one short action and its way out half a row each, and
 * everything else a row of its own, so that no label is cut.
 */
export function dialogButtonsLayout(isPhone: boolean, actions: ReactNode, hasCancel: boolean): DialogButtonsLayout {
  if (!isPhone) return 'sideBySide';
  const [action, ...others] = Children.toArray(actions);
  const label = isValidElement<Labelled>(action) ? action.props.label : undefined;
  const short = typeof label === 'string' && label.length <= SPLIT_LABEL_CHARS;
  return hasCancel && others.length === 0 && short ? 'split' : 'stacked';
}
