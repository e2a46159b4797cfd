/*
 * Defines the demo staff, the permissions of their roles and the accounts they sign in with. STAFF
 * is the one source: DEMO_ACCOUNTS derives the sign-in data from it and staffOf derives users and
 * grants. The user's id serves as sub in the account and as userId in the grant, which ties a
 * sign-in to its permissions. Permissions are held per location, not on the user.
 */
import { type PermissionKey, PERMISSION_KEYS } from '../../../src/domain/permission-keys';
import type { GrantRecord, UserRecord } from '../identity/records';

/**
 * Also the base of CASHIER, so whatever is added here reaches the cashier as well.
 */
const WAITER: readonly PermissionKey[] = [
  'customer.read',
  'device.read',
  'loyalty.read',
  'order.move',
  'order.read',
  'order.write',
  'payment.write',
  'reservation.read',
  'reservation.write',
  'tillAccount.add',
  'tillAccount.self',
  'till.calls',
  'till.counter',
  'till.customers',
  'till.delivery',
  'till.floor',
  'till.orders',
  'till.takeaway',
  'voucher.redeem',
];

/** Answers for the printers and the money of a service, and leaves it to a manager to close the day. */
const CASHIER: readonly PermissionKey[] = [
  ...WAITER,
  'fiscalDocument.read',
  'fiscalDocument.void',
  'hub.control',
  'order.close',
  'order.discount',
  'payment.refund',
  'till.documents',
  'till.giftCards',
  'till.hub',
];

/**
 * Can read and write documents and see reports, but holds no permission for orders or payments.
 */
const BOOKKEEPER: readonly PermissionKey[] = [
  'customer.read',
  'fiscalDocument.read',
  'invoice.write',
  'report.view',
  'till.customers',
  'till.documents',
];

/**
 * Holds the general work and tasks permissions, where the technician has the workSelf and
 * tasks.self ones. The two lists overlap only in fleet.read and tillAccount.self.
 */
const PLANNER: readonly PermissionKey[] = [
  'contract.write',
  'customer.read',
  'customer.write',
  'fleet.read',
  'fleet.write',
  'staff.read',
  'tasks.read',
  'tasks.write',
  'tillAccount.self',
  'work.read',
  'work.write',
];

/**
 * Compared with HELPER, this adds among others workSelf.hours, workSelf.lines and workSelf.create;
 * a helper holds none of these.
 */
const TECHNICIAN: readonly PermissionKey[] = [
  'fleet.read',
  'tasks.self',
  'tasks.selfCreate',
  'tillAccount.self',
  'workSelf.cancel',
  'workSelf.create',
  'workSelf.customerPromote',
  'workSelf.customerRead',
  'workSelf.customerWrite',
  'workSelf.hours',
  'workSelf.lines',
  'workSelf.read',
  'workSelf.report',
  'workSelf.reportSend',
  'workSelf.status',
];

/** Says what was done, but the hours are the office's. */
const HELPER: readonly PermissionKey[] = [
  'tasks.self',
  'tillAccount.self',
  'workSelf.read',
  'workSelf.report',
  'workSelf.status',
];

/**
 * An entry's locations is either all or first, and staffOf resolves it against the list it is
 * given. The entries cover full permissions for marta down to two for piero, so screens can be
 * tried with very different rights.
 */
const STAFF = [
  {
    user: { id: 'marta', email: 'marta@levante.test', firstName: 'Marta', lastName: 'Parodi' },
    roleName: 'Responsabile',
    permissions: PERMISSION_KEYS,
    locations: 'all',
  },
  {
    user: { id: 'luca', email: 'luca@levante.test', firstName: 'Luca', lastName: 'Canepa' },
    roleName: 'Cameriere',
    permissions: WAITER,
    locations: 'first',
  },
  {
    user: { id: 'elisa', email: 'elisa@levante.test', firstName: 'Elisa', lastName: 'Repetto' },
    roleName: 'Cassiera',
    permissions: CASHIER,
    locations: 'first',
  },
  {
    user: { id: 'sara', email: 'sara@levante.test', firstName: 'Sara', lastName: 'Traverso' },
    roleName: 'Amministrazione',
    permissions: BOOKKEEPER,
    locations: 'all',
  },
  {
    user: { id: 'nadia', email: 'nadia@levante.test', firstName: 'Nadia', lastName: 'Bozzano' },
    roleName: 'Ufficio interventi',
    permissions: PLANNER,
    locations: 'all',
  },
  {
    user: { id: 'anna', email: 'anna@levante.test', firstName: 'Anna', lastName: 'Casaretto' },
    roleName: 'Tecnica',
    permissions: TECHNICIAN,
    locations: 'first',
  },
  {
    user: { id: 'bruno', email: 'bruno@levante.test', firstName: 'Bruno', lastName: 'Olcese' },
    roleName: 'Tecnico',
    permissions: TECHNICIAN,
    locations: 'first',
  },
  {
    user: { id: 'irene', email: 'irene@levante.test', firstName: 'Irene', lastName: 'Schiaffino' },
    roleName: 'Aiuto tecnico',
    permissions: HELPER,
    locations: 'first',
  },
  {
    user: { id: 'piero', email: 'piero@levante.test', firstName: 'Piero', lastName: 'Noceti' },
    roleName: 'Magazzino',
    permissions: ['tasks.self', 'tillAccount.self'],
    locations: 'first',
  },
] as const;

/** On no menu: wherever a search finds it, it has leaked. */
export const DEMO_PASSWORD = 'lanterna';

/** How the staff sign in. */
export const DEMO_ACCOUNTS = STAFF.map(({ user: { id, email, firstName, lastName }, roleName }) => ({
  sub: id,
  email,
  password: DEMO_PASSWORD,
  given_name: firstName,
  family_name: lastName,
  roleName,
}));

/**
 * Expects locationIds in a meaningful order, since staff marked first are granted the one at index
 * 0. With no locations there are users but no grants.
 */
export function staffOf(businessId: string, locationIds: readonly string[]) {
  const users: UserRecord[] = STAFF.map(({ user }) => user);
  // An undefined end makes slice keep the whole list, while 1 keeps the first. With two locations,
  // the three people marked all get two grants each and the other six get one, twelve together,
  // with ids such as luca-porto.
  const grants: GrantRecord[] = STAFF.flatMap(({ user, roleName, permissions, locations }) =>
    locationIds.slice(0, locations === 'all' ? undefined : 1).map((locationId) => ({
      id: `${user.id}-${locationId}`,
      userId: user.id,
      businessId,
      locationId,
      roleName,
      permissions,
    })),
  );
  return { users, grants };
}
