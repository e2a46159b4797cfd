import { counted } from '../../domain/counted';

const scontrini = (count: number) => counted(count, 'scontrino aspetta', 'scontrini aspettano');

/** Why a printer's day can't be closed yet: what was held back today would come out tomorrow. Null when nothing was. */
export function pauseObstacle({ held, paused }: { held: number; paused: boolean }): string | null {
  if (held === 0) return null;
  return paused
    ? `la stampa è in pausa e ${scontrini(held)}: prima riprendi la coda in Hub › Adesso e falli uscire`
    : `${scontrini(held)} ancora dopo la pausa: chiudi quando sono usciti`;
}
