import type { RouteName } from './route-params';

export interface RouteFacts {
  /** A place of the side menu, or a page opened from another one. */
  kind: 'primary' | 'secondary';
  /** The place that stays lit in the side menu; null lights that of the page below. */
  voice: RouteName | null;
  /** What the app bar says until the screen knows better. */
  title: string;
  context?: string;
  /** What the operator is told has failed, where that isn't the title. */
  area?: string;
}

export const ROUTES: Record<RouteName, RouteFacts> = {
  Home: { kind: 'primary', voice: 'Home', title: 'Home' },
  Orders: { kind: 'primary', voice: 'Orders', title: 'Ordini' },
  OrderSummary: { kind: 'secondary', voice: 'Orders', title: 'Ordine', context: 'Ordini', area: 'Riepilogo ordine' },
  Service: { kind: 'primary', voice: 'Floor', title: 'Sala', area: 'Sala e cassa' },
  Floor: { kind: 'primary', voice: 'Floor', title: 'Sala' },
  Register: { kind: 'secondary', voice: 'Floor', title: 'Ordine' },
  Takeaway: { kind: 'primary', voice: 'Takeaway', title: 'Asporto' },
  Delivery: { kind: 'primary', voice: 'Delivery', title: 'Domicilio' },
  Hub: { kind: 'primary', voice: 'Hub', title: 'Stampanti e hub' },
  FiscalClose: { kind: 'primary', voice: 'FiscalClose', title: 'Chiusura cassa' },
  Calls: { kind: 'primary', voice: 'Calls', title: 'Chiamate' },
  Work: { kind: 'primary', voice: 'Work', title: 'Interventi' },
  WorkDetail: { kind: 'secondary', voice: 'Work', title: 'Intervento', context: 'Interventi' },
  WorkCreate: { kind: 'secondary', voice: 'Work', title: 'Nuovo intervento', context: 'Interventi' },
  WorkChecklists: { kind: 'primary', voice: 'WorkChecklists', title: 'Checklist' },
  WorkChecklist: { kind: 'secondary', voice: 'WorkChecklists', title: 'Modello di checklist', context: 'Checklist' },
  WorkCompile: { kind: 'secondary', voice: 'Work', title: 'Compila', context: 'Interventi' },
  AssetScan: { kind: 'secondary', voice: 'Work', title: 'Scanner', context: 'Interventi' },
  AssetDetail: { kind: 'secondary', voice: 'Work', title: 'Bene', context: 'Interventi' },
  AssetFault: { kind: 'secondary', voice: 'Work', title: 'Guasto', context: 'Interventi' },
  NfcTags: { kind: 'secondary', voice: 'Work', title: 'Tag dei beni', context: 'Interventi' },
  WebPanel: { kind: 'secondary', voice: 'Work', title: 'Pannello web', context: 'Interventi' },
  Customers: { kind: 'primary', voice: 'Customers', title: 'Clienti' },
  Documents: { kind: 'primary', voice: 'Documents', title: 'Documenti' },
  Document: { kind: 'secondary', voice: 'Documents', title: 'Documento', context: 'Documenti' },
  Customer: { kind: 'secondary', voice: null, title: 'Cliente', context: 'Cliente' },
};

export const isRouteName = (name: string): name is RouteName => Object.hasOwn(ROUTES, name);
