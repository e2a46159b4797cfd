import type { NarrowLayout, NarrowTab } from '../../../domain/register/layout/register-layout';
import type { RegisterActions } from '../../actions/register-action';
import { tabId } from './layout-traits';

export interface DrawnTab extends NarrowTab {
  id: string;
}

/** The tabs in which this operator finds something. */
export const drawnTabs = (tabs: NarrowLayout['tabs'], actions: RegisterActions): DrawnTab[] =>
  tabs
    .map((tab, index) => ({ ...tab, id: tabId(index) }))
    .filter(({ elements }) =>
      elements.some((element) => element.type !== 'buttons' || element.buttons.some(({ id }) => actions[id])),
    );
