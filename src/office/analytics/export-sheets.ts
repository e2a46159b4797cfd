export interface ExportColumn {
  id: string;
  label: string;
  /** In every export since the first; the others are there for whoever asks for them. */
  legacy: boolean;
}

const columns = (labels: Readonly<Record<string, string>>, legacy: boolean): ExportColumn[] =>
  Object.entries(labels).map(([id, label]) => ({ id, label, legacy }));

const legacyColumns = (labels: Readonly<Record<string, string>>) => columns(labels, true);
const newColumns = (labels: Readonly<Record<string, string>>) => columns(labels, false);

const TOTALS = {
  firstPayment: 'Data Primo Pagamento',
  lastPayment: 'Data Ultimo Pagamento',
  invoicesCount: 'Numero Fatture',
  invoicesTotal: 'Totale Fatture',
  receiptsCount: 'Numero Scontrini',
  receiptsTotal: 'Totale Scontrini',
  total: 'Totale',
};

export const ANALYTICS_EXPORT_SHEETS = [
  {
    id: 'overview',
    label: 'Panoramica',
    legacy: true,
    columns: legacyColumns({ item: 'Voce', amount: 'Importo €', count: 'N. pagamenti' }),
  },
  { id: 'locations', label: 'Sedi', legacy: true, columns: legacyColumns({ name: 'Nome sede', ...TOTALS }) },
  { id: 'terminals', label: 'Casse', legacy: true, columns: legacyColumns({ name: 'Nome cassa', ...TOTALS }) },
  {
    id: 'products',
    label: 'Prodotti',
    legacy: true,
    columns: [
      ...legacyColumns({
        name: 'Nome Prodotto',
        plu: 'Codice (PLU)',
        piecesByTerminal: 'Pezzi per cassa',
        totalPieces: 'Totale',
        listPrice: 'Prezzo listino',
        averagePrice: 'Prezzo medio effettivo',
        effectiveRevenue: 'Incasso effettivo',
      }),
      ...newColumns({ department: 'Reparto', category: 'Categoria' }),
    ],
  },
  {
    id: 'hours',
    label: 'Periodo',
    legacy: true,
    columns: legacyColumns({ hour: 'Periodo', byTerminal: 'Per cassa', totalCollected: 'Totale incassato' }),
  },
  {
    id: 'payments',
    label: 'Pagamenti',
    legacy: true,
    columns: [
      ...legacyColumns({
        number: 'Pagamento N°',
        location: 'Sede',
        document: 'Documento',
        method: 'Tipo di pagamento',
        voided: 'Storno',
        date: 'Data',
        amount: 'Importo',
      }),
      ...newColumns({
        order: 'Ordine',
        documentNumber: 'Numero documento',
        documentState: 'Stato documento',
        channel: 'Canale',
        origin: 'Origine',
        terminal: 'Cassa',
      }),
    ],
  },
  {
    id: 'documents',
    label: 'Documenti',
    legacy: false,
    columns: newColumns({
      dateTime: 'Data e ora',
      order: 'Ordine',
      document: 'Documento',
      number: 'Numero',
      state: 'Stato',
      amount: 'Importo',
      issuedAt: 'Emesso il',
      providerId: 'ID fornitore',
      terminal: 'Cassa',
    }),
  },
] as const;

export type ExportSheetId = (typeof ANALYTICS_EXPORT_SHEETS)[number]['id'];
