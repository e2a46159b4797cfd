/** What deleting the completed jobs takes, and what stays. */
export function deleteCompletedBodyText(deletable: number, kept: number): string {
  const taken =
    {
      0: 'Nessuna comanda da togliere.',
      1: 'Toglie 1 comanda o copia già stampata.',
    }[deletable] ?? `Toglie ${deletable} comande e copie già stampate.`;
  if (kept === 0) return taken;
  const stays = kept === 1 ? 'Resta 1 scontrino o annullo' : `Restano ${kept} scontrini e annulli`;
  return `${taken} ${stays}: si cancellano da soli dopo 7 giorni, quando il server li ha.`;
}
