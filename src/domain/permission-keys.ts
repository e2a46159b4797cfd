/** What every cloud knows, however old. This list is closed: a new permission has its place in `TILL_GATE_SOURCES`. */
const FIRST_PERMISSION_KEYS = [
  'contract.write',
  'customer.read',
  'customer.write',
  'device.read',
  'device.write',
  'fiscalDay.close',
  'fiscalDocument.read',
  'fiscalDocument.void',
  'fleet.read',
  'fleet.write',
  'hub.control',
  'hub.transfer',
  'invoice.write',
  'loyalty.read',
  'loyalty.till',
  'menu.quickEdit',
  'menu.write',
  'order.cancel',
  'order.close',
  'order.discard',
  'order.discardedRead',
  'order.discount',
  'order.priceChange',
  'order.read',
  'order.removeFired',
  'order.write',
  'payment.refund',
  'payment.write',
  'report.view',
  'reservation.read',
  'reservation.write',
  'staff.read',
  'supplierInvoice.read',
  'tasks.read',
  'tasks.self',
  'tasks.selfCreate',
  'tasks.write',
  'tillAccount.add',
  'tillAccount.remove',
  'tillAccount.self',
  'tillAccount.write',
  'voucher.redeem',
  'work.read',
  'work.write',
  'workSelf.assignOthers',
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
] as const;

/**
 * The till's own doors, and every permission that came later, each with the one that gave the same before the server knew it by
 * name. Until a server does, everybody keeps what that permission gave.
 */
export const TILL_GATE_SOURCES = {
  'till.change': 'device.write',
  'order.move': 'order.write',
  'till.floor': 'order.read',
  'till.counter': 'order.read',
  'till.takeaway': 'order.read',
  'till.delivery': 'order.read',
  'till.orders': 'order.read',
  'till.calls': 'order.read',
  'till.customers': 'customer.read',
  'till.documents': 'fiscalDocument.read',
  'till.hub': 'hub.control',
  'till.giftCards': 'loyalty.till',
} as const satisfies Record<string, (typeof FIRST_PERMISSION_KEYS)[number]>;

export type TillGateKey = keyof typeof TILL_GATE_SOURCES;
export type PermissionKey = (typeof FIRST_PERMISSION_KEYS)[number] | TillGateKey;

/** Every permission the cloud knows. */
export const PERMISSION_KEYS: readonly PermissionKey[] = [
  ...FIRST_PERMISSION_KEYS,
  ...(Object.keys(TILL_GATE_SOURCES) as TillGateKey[]),
];
