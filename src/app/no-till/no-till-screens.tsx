import { createContext, use } from 'react';
import { goToWorkLabel, type WorkMenu } from '../../accounts/access/work-menu';
import { EmployeeHome } from '../../shell/home/employee-home';
import { PosMenu } from '../../shell/side-menu/pos-menu';
import { lazyScreens } from '../../ui/pages/lazy-screens';
import type { PosScreens } from '../../ui/routes/pos-screens';
import { TILL_SCREENS } from '../root/till/till-screens';
import type { Place } from './no-till-entry';

const Workplace = createContext<{ location: Place; work: WorkMenu } | null>(null);

export const NoTillWorkplace = Workplace.Provider;
const useWorkplace = () => use(Workplace)!;

function Home() {
  const { location, work } = useWorkplace();
  return <EmployeeHome locationName={location.name} canUseWork={work.open} workLabel={goToWorkLabel(work.label)} />;
}

/** Those of a till, but for the ones that would speak of it. */
export const NO_TILL_SCREENS: PosScreens = {
  ...TILL_SCREENS,
  ...lazyScreens(
    async () => (await import('../root/till/screens/document-screens')).NO_TILL_DOCUMENT_SCREENS,
    'Documents',
    'Document',
  ),
  Home,
};

export function NoTillMenu() {
  const { location, work } = useWorkplace();
  const employee = { locationId: location.id, locationName: location.name };
  return <PosMenu employee={employee} work={work} />;
}
