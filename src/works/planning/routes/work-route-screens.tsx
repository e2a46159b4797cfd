import { useMemo, type ComponentType } from 'react';
import type { WorkCustomerItem } from '../../../api/operations/works/work-customers';
import type { PermissionKey } from '../../../domain/permission-keys';
import { workCapabilities, workKeysForKind, type WorkCapabilities } from '../../../domain/works/capabilities';
import { Screen } from '../../../ui/kit/surfaces/screen';
import { useTill } from '../../../ui/navigation/till';
import type { PosScreens, ScreenProps } from '../../../ui/routes/pos-screens';
import { useWorkCustomers } from '../../data/online/use-work-customers';
import { CHECKLIST_SCREENS } from './checklist-screens';
import { useTillWorkEnv, type TillWorkEnv } from './till-work-env';

interface OneWorkProps extends TillWorkEnv {
  workId: string;
  /** Without a network those of the works on the device. */
  customers: readonly WorkCustomerItem[];
  onCustomersChanged: () => void;
}

interface WorkDetailProps extends OneWorkProps {
  caps: WorkCapabilities;
}

interface WorkCreateProps {
  timeZone: string;
  kind: 'intervention' | 'task';
  day?: string;
  caps: WorkCapabilities;
}

interface WorkCompileProps extends OneWorkProps {
  /** Without one the page begins where there is something to do. */
  step?: string;
}

/** The pages of single works. */
interface WorkPages {
  Home: ComponentType<TillWorkEnv>;
  Detail: ComponentType<WorkDetailProps>;
  Create: ComponentType<WorkCreateProps>;
  Compile: ComponentType<WorkCompileProps>;
}

type WorkRoute = 'Work' | 'WorkDetail' | 'WorkCreate' | 'WorkCompile' | 'WorkChecklists' | 'WorkChecklist';

const useCapabilities = (permissions: readonly PermissionKey[], isTask = false) =>
  useMemo(() => workCapabilities(workKeysForKind(permissions, isTask)), [permissions, isTask]);

/** Every page of the works. */
export function workRouteScreens(pages: WorkPages): Required<Pick<PosScreens, WorkRoute>> {
  const Work = () => <pages.Home {...useTillWorkEnv()} />;

  function WorkDetail({ workId }: ScreenProps['WorkDetail']) {
    const { locationId } = useTill();
    const env = useTillWorkEnv();
    const caps = useCapabilities(env.permissions);
    const { customers, refetch } = useWorkCustomers(locationId, caps.officeCustomers, caps.readInterventions);
    return <pages.Detail {...env} {...{ workId, caps, customers }} onCustomersChanged={() => void refetch()} />;
  }

  function WorkCreate({ kind, day }: ScreenProps['WorkCreate']) {
    const { permissions, timeZone } = useTillWorkEnv();
    const isTask = kind === 'task';
    const caps = useCapabilities(permissions, isTask);
    return (
      <Screen belowBar>
        <pages.Create {...{ timeZone, caps, day }} kind={isTask ? 'task' : 'intervention'} />
      </Screen>
    );
  }

  function WorkCompile({ workId, step }: ScreenProps['WorkCompile']) {
    const { locationId } = useTill();
    const env = useTillWorkEnv();
    const caps = useCapabilities(env.permissions);
    const { customers, refetch } = useWorkCustomers(locationId, caps.officeCustomers, caps.customerRead);
    const onCustomersChanged = () => void refetch();
    return <pages.Compile {...env} {...{ workId, customers, onCustomersChanged }} {...(step && { step })} />;
  }

  return { Work, WorkDetail, WorkCreate, WorkCompile, ...CHECKLIST_SCREENS };
}
