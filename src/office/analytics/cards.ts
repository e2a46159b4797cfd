import type { PermissionKey } from '../../domain/permission-keys';

export type AnalyticsArea = 'works' | 'invoicing' | 'orders';

export type AnalyticsCardKind =
  | 'number'
  | 'line'
  | 'bars'
  | 'stackedBars'
  | 'pairedBars'
  | 'barList'
  | 'donut'
  | 'ranking'
  | 'heatmap'
  | 'split'
  | 'progress'
  | 'table';

export interface AnalyticsCard {
  area: AnalyticsArea;
  /** Whoever sees the card holds all of them. */
  permissions: readonly PermissionKey[];
  /** The chart that draws it. */
  kind: AnalyticsCardKind;
}

const cardsOf =
  (area: AnalyticsArea, ...permissions: PermissionKey[]) =>
  (kind: AnalyticsCardKind): AnalyticsCard => ({ area, permissions: ['report.view', ...permissions], kind });

const works = cardsOf('works', 'work.read');
const invoicing = cardsOf('invoicing', 'fiscalDocument.read');
const purchases = cardsOf('invoicing', 'fiscalDocument.read', 'supplierInvoice.read');
const orders = cardsOf('orders', 'order.read');

export const ANALYTICS_CARDS = {
  'works.done': works('number'),
  'works.hours2': works('number'),
  'works.net': works('number'),
  'works.rate2': works('number'),
  'works.value': works('stackedBars'),
  'works.hours': works('line'),
  'works.today': works('barList'),
  'works.wait': works('line'),
  'works.duration': works('number'),
  'works.billing': works('number'),
  'works.clients': works('number'),
  'works.newc': works('number'),
  'works.svc_value': works('donut'),
  'works.svc_rate': works('barList'),
  'works.svc_count': works('barList'),
  'works.tech_hours': works('ranking'),
  'works.tech_value': works('ranking'),
  'works.tech_rate': works('ranking'),
  'works.heat': works('heatmap'),
  'works.clients_top': works('ranking'),
  'works.admins': works('ranking'),
  'works.cities': works('donut'),
  'works.contract_split': works('split'),
  'works.recurring': works('number'),
  'works.top8': works('number'),
  'works.contracts': works('number'),
  'works.expiring': works('number'),
  'works.hoursbank': works('progress'),
  'works.margin': works('number'),
  'works.margin_pct': works('number'),
  'works.labor': works('number'),
  'works.materials': works('number'),
  'works.m_svc': works('barList'),
  'works.m_tech': works('ranking'),

  'invoicing.net': invoicing('number'),
  'invoicing.collected': invoicing('number'),
  'invoicing.open': invoicing('number'),
  'invoicing.payable': purchases('number'),
  'invoicing.cash': invoicing('pairedBars'),
  'invoicing.flow': invoicing('pairedBars'),
  'invoicing.profit': purchases('pairedBars'),
  'invoicing.dso': invoicing('line'),
  'invoicing.ar': invoicing('barList'),
  'invoicing.ap': purchases('barList'),
  'invoicing.ontime': invoicing('number'),
  'invoicing.avg': invoicing('number'),
  'invoicing.void': invoicing('number'),
  'invoicing.toreg': purchases('number'),
  'invoicing.by_client': invoicing('ranking'),
  'invoicing.late': invoicing('barList'),
  'invoicing.slow': invoicing('ranking'),
  'invoicing.admins': invoicing('ranking'),
  'invoicing.suppliers': purchases('ranking'),
  'invoicing.rates': invoicing('donut'),
  'invoicing.vat_out': invoicing('number'),
  'invoicing.vat_in': purchases('number'),
  'invoicing.vat': purchases('number'),
  'invoicing.wh': invoicing('number'),
  'invoicing.sdi': invoicing('donut'),
  'invoicing.types': invoicing('donut'),

  'orders.collected': orders('number'),
  'orders.orders': orders('number'),
  'orders.ticket': orders('number'),
  'orders.covers': orders('number'),
  'orders.time': orders('line'),
  'orders.hour': orders('bars'),
  'orders.heat': orders('heatmap'),
  'orders.percover': orders('number'),
  'orders.open': orders('number'),
  'orders.discounts': orders('number'),
  'orders.voided': orders('number'),
  'orders.methods': orders('donut'),
  'orders.channels': orders('donut'),
  'orders.top_qty': orders('ranking'),
  'orders.top_value': orders('ranking'),
  'orders.categories': orders('donut'),
  'orders.tills': orders('barList'),
  'orders.documents': orders('donut'),
  'orders.margin': orders('barList'),
  'orders.till_takings': orders('table'),
};

export type AnalyticsCardKey = keyof typeof ANALYTICS_CARDS;

export const isAnalyticsCardKey = (key: string): key is AnalyticsCardKey => Object.hasOwn(ANALYTICS_CARDS, key);
