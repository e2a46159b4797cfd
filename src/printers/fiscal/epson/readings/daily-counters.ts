/** The day's counters by the data that "2050" wants for each, in the order in which they are read. */
export const DAILY_COUNTERS = {
  count: { data: '2400', label: 'numero dei documenti del giorno' },
  total: { data: '2800', label: 'totale lordo del giorno' },
  refunds: { data: '3600', label: 'totale dei resi del giorno' },
  voids: { data: '3700', label: 'totale degli annulli del giorno' },
} as const;
