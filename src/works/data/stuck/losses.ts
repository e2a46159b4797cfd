import type { CommandKind } from '../../../domain/commands/command-kinds';
import { counted } from '../../../domain/counted';
import { isRecord } from '../../../domain/json';

function answersOf(variables: unknown): string {
  const input = isRecord(variables) && isRecord(variables.input) ? variables.input : {};
  const count = Array.isArray(input.answers) ? input.answers.length : 1;
  return counted(count, 'risposta', 'risposte');
}

const LOSSES: Partial<Record<CommandKind, string | ((variables: unknown) => string)>> = {
  addWorkSegment: '1 periodo di ore',
  updateWorkSegment: '1 correzione delle ore',
  deleteWorkSegment: '1 cancellazione di ore',
  addWorkProduct: (variables) =>
    isRecord(variables) && variables.replacesLineId ? '1 correzione della quantità' : '1 servizio',
  addWorkNote: '1 nota',
  answerWorkChecklist: answersOf,
  answerWorkAssetChecklist: answersOf,
  recordAssetScan: '1 scansione',
  addWorkProductAsset: '1 bene aggiunto',
  setWorkAssetDestination: 'dove va 1 bene',
  setWorkSignature: 'la firma',
  requestWorkDeadlineExtension: '1 richiesta di proroga',
  placeAssetByCensus: '1 bene censito',
  uploadWorkMedia: '1 foto',
  changeWorkStatus: '1 cambio di stato',
  createWork: '1 intervento',
};

/** What is gone once the command is discarded. */
export function lossOf(kind: string, variables: unknown): string {
  const loss = LOSSES[kind as CommandKind] ?? '1 gesto';
  return typeof loss === 'string' ? loss : loss(variables);
}
