import { SCAN_WARNING_TEXT } from '../../data/assets/judge-scan';
import type { ScannedAsset, ScanResolution } from '../../data/assets/resolve-scanned-asset';
import type { ReadMethod } from '../scanner/code-reader';

export type ScanMode = 'census' | 'lookup';

export type ScanState =
  | { kind: 'scanning' | 'resolving' }
  | { kind: 'alert'; title: string; text: string }
  | { kind: 'place'; asset: ScannedAsset; method: ReadMethod };

const alert = (title: string, text: string): ScanState => ({ kind: 'alert', title, text });

const UNKNOWN_OFFLINE = alert(
  'Codice non riconosciuto',
  'Senza rete riconosco solo i beni già scaricati sul telefono. Riprova quando torna la connessione.',
);
const ARCHIVED = alert('Bene archiviato', 'Questo bene è archiviato: non si può collocare. Chiedi all’ufficio.');

/** What comes of a code; `open` names the asset whose card is to be opened. */
export function afterScan(
  resolution: ScanResolution,
  method: ReadMethod,
  mode: ScanMode,
): ScanState | { kind: 'open'; assetId: string } {
  if (resolution.kind === 'notAsset') return { kind: 'alert', ...SCAN_WARNING_TEXT.unknown };
  if (resolution.kind === 'unknownOffline') return UNKNOWN_OFFLINE;
  const { asset } = resolution;
  if (mode === 'lookup') return { kind: 'open', assetId: asset.id };
  return asset.archived ? ARCHIVED : { kind: 'place', asset, method };
}
