import { workCapabilities, workKeysForKind } from '../../../domain/works/capabilities';
import { checklistAccess } from '../../../domain/works/checklists/answers/checklist-access';
import { canRequestExtension, hasPendingExtension } from '../actions/extensions';
import { footerPlan } from '../actions/footer-plan';
import { lavoroEditable, sectionAccess } from '../actions/section-access';
import type { ShownWork } from './office-view';

interface SeenWork extends Pick<ShownWork, 'work' | 'local' | 'caps' | 'permissions' | 'customers'> {
  /** The cloud has said that an invoice was made of it. */
  locked: boolean;
}

export type OfficeFacts = ReturnType<typeof officeFacts>;

/** What the page shows of a work, and what whoever looks at it may do there. */
export function officeFacts({ work, local, permissions, customers, locked, ...view }: SeenWork, now: Date) {
  const { status } = work;
  const isTask = work.kind === 'TASK';
  const caps = isTask ? workCapabilities(workKeysForKind(permissions, true)) : view.caps;
  const customer = customers.find(({ id }) => id === work.customerId) ?? null;
  const isCanceled = status === 'canceled';
  const hasDate = work.plannedStartAt !== null;
  const hasAddresses = customer !== null && customer.addresses.length > 0;
  const access = sectionAccess(caps, { status, locked, hasAddresses, isTask });
  const localTask = isTask ? local : null;
  return {
    isTask,
    isCanceled,
    hasDate,
    caps,
    customer,
    access,
    plan: footerPlan({ status, hasDate, locked, isTask }, caps),
    questions: (isTask && work.checklist?.fields) || [],
    answers: checklistAccess({ status, canAnswer: caps.status, office: caps.priority }),
    mayEdit: {
      dove: access.dove,
      quando: access.quando,
      lavoro: isTask ? access.lavoro.instructions : lavoroEditable(access),
      chi: !isCanceled && (isTask ? caps.priority && caps.staffRead : caps.pickStaff),
    },
    mayEditLines: caps.lines && !locked && !isCanceled,
    mayAskMoreTime: localTask !== null && caps.status && canRequestExtension(localTask, now),
    isExtensionPending: localTask !== null && hasPendingExtension(localTask),
  };
}
