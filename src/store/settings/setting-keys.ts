/** The keys are in the files of every till out there: they can be added to, never renamed. */
export const SETTING_KEYS = {
  businessId: 'businessId',
  businesses: 'businesses',
  locations: 'locations',
  locationId: 'locationId',
  terminalId: 'terminalId',
  menuId: 'menuId',
  routingSyncedAt: 'routingSyncedAt',
  customerSync: 'customerSync',
  customerSnapshot: 'customerSnapshot',
  catalogFingerprint: 'catalogFingerprint',
  cardTerminalPosId: 'cardTerminalPosId',
  lastServerContact: 'lastServerContact',
  serverOpenIssues: 'serverOpenIssues',
  callDeviceAddress: 'callDeviceAddress',
  callDeviceName: 'callDeviceName',
  deviceMode: 'deviceMode',
  handheldChosen: 'handheldChosen',
  operatorName: 'operatorName',
  unregisteredCardAfterRowid: 'unregisteredCardAfterRowid',
  lanKeys: 'lanKeys',
  motherLanAddress: 'motherLanAddress',
  operatorUserId: 'operatorUserId',
  terminalClaimLost: 'terminalClaimLost',
  terminalTakenOver: 'terminalTakenOver',
  knownPermissionKeys: 'knownPermissionKeys',
  deviceLabel: 'deviceLabel',
  hubTransferredTo: 'hubTransferredTo',
  myStaffMemberId: 'myStaffMemberId',
} as const;

/** The key of a setting that is kept per location, till or user: `customerSync@<location>`. */
export const settingKeyFor = (key: string, ...ids: string[]) => [key, ...ids].join('@');
