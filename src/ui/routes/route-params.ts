export interface CallerToServe {
  phoneNumber: string;
  channel: 'takeaway' | 'delivery';
}

/** Null waits for a new order, which begins with its first dish: at the counter, unless somebody has called for it. */
export type RegisterParams = { orderId: string | null; openFulfillment?: boolean; caller?: CallerToServe };
export type DocumentParams = { kind: 'receipt'; paymentId: string } | { kind: 'invoice'; invoiceId: string };

export type PosRouteParams = {
  Home: undefined;
  Orders: undefined;
  OrderSummary: { orderId: string };
  /** Floor plan and register of one service. */
  Service: { screen: 'Floor' } | { screen: 'Register'; params: RegisterParams };
  Floor: undefined;
  Register: RegisterParams;
  Takeaway: undefined;
  Delivery: undefined;
  Hub: undefined;
  FiscalClose: undefined;
  Calls: undefined;
  Work: undefined;
  WorkDetail: { workId: string };
  /** Planned for the day, if there is one. */
  WorkCreate: { kind?: 'task'; day?: string } | undefined;
  WorkChecklists: undefined;
  /** Null makes a new template. */
  WorkChecklist: { templateId: string | null };
  WorkCompile: { workId: string; step?: string };
  AssetScan: { mode: 'lookup' | 'census' };
  AssetDetail: { assetId: string };
  AssetFault: { assetId: string };
  NfcTags: undefined;
  WebPanel: { path: string };
  Customers: undefined;
  Documents: undefined;
  Document: DocumentParams;
  Customer: { customerId: string };
};

export type RouteName = keyof PosRouteParams;
