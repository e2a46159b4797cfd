import type { PermissionKey } from '../../src/domain/permission-keys';
import { assetsModule } from './assets/module';
import { cardsModule } from './cards/module';
import { modifiersModule } from './catalogue/modifiers/module';
import { catalogueModule } from './catalogue/module';
import type { CloudModule, RootField } from './cloud-module';
import type { CloudContext } from './context';
import { customersModule } from './customers/module';
import { devicesModule } from './devices/module';
import { documentsModule } from './documents/module';
import { filesModule } from './files/module';
import { floorModule } from './floor/module';
import { demand, demandInBusiness, type Needs } from './identity/access';
import { identityModule } from './identity/module';
import { loyaltyModule } from './loyalty/module';
import { mqttModule } from './mqtt/module';
import { ordersModule } from './orders/module';
import { refusal } from './refusal';
import { reservationsModule } from './reservations/module';
import { vouchersModule } from './vouchers/module';
import { worksModule } from './works/module';

const MODULES: readonly CloudModule[] = [
  identityModule,
  catalogueModule,
  modifiersModule,
  floorModule,
  customersModule,
  devicesModule,
  cardsModule,
  mqttModule,
  ordersModule,
  documentsModule,
  reservationsModule,
  loyaltyModule,
  vouchersModule,
  assetsModule,
  filesModule,
  worksModule,
];

type Arguments = { locationId?: string; businessId?: string; input?: { locationId?: string } };
type Answering = (args: Arguments, context: CloudContext) => unknown;

function gather<Field>(kind: keyof CloudModule): [string, Field][] {
  const fields = MODULES.flatMap((module) => Object.entries(module[kind] ?? {}) as [string, Field][]);
  const twice = fields.find(([name], index) => fields.findIndex((other) => other[0] === name) < index);
  if (twice) throw new Error(`Two parts of the cloud answer ${twice[0]}`);
  return fields;
}

export function checkAccess(args: Arguments, context: CloudContext, needs: Needs): void {
  if (context.forwardedBy) checkAccess(args, { ...context, user: context.forwardedBy, forwardedBy: null }, needs);
  const locationId = args.locationId ?? args.input?.locationId ?? context.locationId;
  if (locationId) demand(context, locationId, needs);
  if (args.businessId) demandInBusiness(context, args.businessId, needs);
  if (needs && !locationId && !args.businessId)
    throw refusal('BAD_REQUEST', undefined, { message: `${String(needs)} is held at a location: name one` });
}

const guarded =
  ({ needs, resolve }: RootField): Answering =>
  (args, context) => {
    checkAccess(args, context, needs);
    return resolve(args as never, context);
  };

/** Only the first arrival of a command is work; the others hear what that one was answered. */
const onceACommand =
  (name: string, { needs, resolve }: RootField): Answering =>
  (args, context) => {
    checkAccess(args, context, needs);
    const answered = context.state.answeredCommands.get(context.commandId);
    if (!answered) return resolve(args as never, context);
    if (name in answered.answers) return answered.answers[name];
    throw refusal('COMMAND_ID_REUSED', undefined, { message: `${answered.id} was not the command of a ${name}` });
  };

export const queryFields = Object.fromEntries(
  gather<RootField>('Query').map(([name, field]) => [name, guarded(field)]),
);

export const mutationFields = Object.fromEntries(
  gather<RootField>('Mutation').map(([name, field]) => [name, onceACommand(name, field)]),
);

export const subscriptionNeeds = Object.fromEntries(gather<PermissionKey>('Subscription'));
