import { useMemo } from 'react';
import type { ComponentType } from 'react';
import type { WorkCustomerItem } from '../../../api/operations/works/work-customers';
import type { PermissionKey } from '../../../domain/permission-keys';
import { workCapabilities, workKeysForKind } from '../../../domain/works/capabilities';
import type { WorkCapabilities } from '../../../domain/works/capabilities';
import { Screen } from '../../../ui/kit/surfaces/screen';
import type { PosScreens, ScreenProps } from '../../../ui/routes/pos-screens';
import { useWorkCustomers } from '../../data/online/use-work-customers';
import { CHECKLIST_SCREENS } from './checklist-screens';
import type { TillWorkEnv } from './till-work-env';

interface WorkHomeProps extends TillWorkEnv {
  locationId: string;
}

interface OneWorkProps extends WorkHomeProps {
  workId: string;
  /** Without a network those of the works on the device. */
  customers: readonly WorkCustomerItem[];
  onCustomersChanged: () => void;
}

interface WorkDetailProps extends OneWorkProps {
  caps: WorkCapabilities;
}

interface WorkCreateProps {
  locationId: string;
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
export interface WorkPages {
  Home: ComponentType<WorkHomeProps>;
  Detail: ComponentType<WorkDetailProps>;
  Create: ComponentType<WorkCreateProps>;
  Compile: ComponentType<WorkCompileProps>;
}

type WorkRoute = 'Work' | 'WorkDetail' | 'WorkCreate' | 'WorkCompile' | 'WorkChecklists' | 'WorkChecklist';

const useCapabilities = (permissions: readonly PermissionKey[], isTask = false) =>
  useMemo(() => workCapabilities(workKeysForKind(permissions, isTask)), [permissions, isTask]);

/** Every page of the works. `useWorkEnv` tells what the pages need to know of a location. */
export function workRouteScreens(
  useWorkEnv: (locationId: string) => TillWorkEnv,
  pages: WorkPages,
): Required<Pick<PosScreens, WorkRoute>> {
  function Work({ locationId }: ScreenProps['Work']) {
    return <pages.Home locationId={locationId} {...useWorkEnv(locationId)} />;
  }

  function WorkDetail({ locationId, workId }: ScreenProps['WorkDetail']) {
    const env = useWorkEnv(locationId);
    const caps = useCapabilities(env.permissions);
    const { customers, refetch } = useWorkCustomers(locationId, caps.officeCustomers, caps.readInterventions);
    return (
      <pages.Detail {...env} {...{ locationId, workId, caps, customers }} onCustomersChanged={() => void refetch()} />
    );
  }

  function WorkCreate({ locationId, kind, day }: ScreenProps['WorkCreate']) {
    const { permissions, timeZone } = useWorkEnv(locationId);
    const isTask = kind === 'task';
    const caps = useCapabilities(permissions, isTask);
    return (
      <Screen belowBar>
        <pages.Create {...{ locationId, timeZone, caps, day }} kind={isTask ? 'task' : 'intervention'} />
      </Screen>
    );
  }

  function WorkCompile({ locationId, workId, step }: ScreenProps['WorkCompile']) {
    const env = useWorkEnv(locationId);
    const caps = useCapabilities(env.permissions);
    const { customers, refetch } = useWorkCustomers(locationId, caps.officeCustomers, caps.customerRead);
    const onCustomersChanged = () => void refetch();
    return (
      <pages.Compile {...env} {...{ locationId, workId, customers, onCustomersChanged }} {...(step && { step })} />
    );
  }

  return { Work, WorkDetail, WorkCreate, WorkCompile, ...CHECKLIST_SCREENS };
}
