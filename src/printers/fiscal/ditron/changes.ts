/*
 * Checks a change of settings for a Ditron and turns an accepted one into the printer's text
 * commands. ditronRefusalOf has to run first: writeChange doesn't repeat its checks, and
 * commandsOf relies on them when it parses the time or puts a description between quotes. Clock,
 * VAT and department changes travel as one batch that enters programming and ends in CHIAVE REG,
 * while the e-receipt switch is a single command without that frame.
 */
import { CONFIG_OK } from '../readings/config-results';
import {
  intInRange,
  invalidDateTime,
  isPrintableAscii,
  notAscii,
  ONLY_ON_EPSON,
  parseConfigDateTime,
  twoDigits,
  type ConfigDateTime,
} from '../readings/config-values';
import type { ConfigResult, RtConfigChange } from '../readings/configuration';
import { setEreceipts } from './wire/info-commands';
import type { WecLine } from './wire/wec-line';

/**
 * The adapter hands this set to applyChange. An `ereceipt` change is accepted too, but isn't in
 * it.
 */
export const ON_CLOSED_DAY: ReadonlySet<RtConfigChange['kind']> = new Set(['datetime', 'vat_rate', 'department']);

const isVatSlot = (index: number) => intInRange(index, 1, 8);

/** Why a Ditron doesn't take a change, in the manager's words; null when it does. */
export function ditronRefusalOf(change: RtConfigChange): string | null {
  // There is no default, so under strict null checks a new kind of change doesn't compile until it
  // gets a case here.
  switch (change.kind) {
    case 'datetime':
      return parseConfigDateTime(change.at) ? null : invalidDateTime(change.at);
    case 'vat_rate': {
      const { index, vatBasisPoints } = change;
      if (!isVatSlot(index)) return `slot IVA ${index}: Ditron ha gli slot 1-8`;
      // 2200 becomes 22 and passes, while 2250 becomes 22.5 and is refused. Zero is accepted,
      // unlike on Custom.
      return intInRange(vatBasisPoints / 100, 0, 99)
        ? null
        : `aliquota ${vatBasisPoints} bp: gli esempi Ditron hanno solo aliquote intere (ALIQ=22), da 0 a 99`;
    }
    case 'department': {
      const { department, vatIndex, description } = change;
      if (!intInRange(department, 1, Infinity)) return `reparto ${department} non valido`;
      if (!isVatSlot(vatIndex)) return `slot IVA ${vatIndex} del reparto: Ditron ha gli slot 1-8`;
      if (description.includes("'")) {
        return `un apice nella descrizione chiuderebbe DES='…' a metà: «${description}»`;
      }
      return isPrintableAscii(description) ? null : notAscii(description);
    }
    case 'header':
      return "Ditron non documenta quante righe né quanti caratteri accetta l'intestazione (PINT): non si manda niente";
    case 'ereceipt':
      return null;
    case 'flag':
    case 'paper_saving':
    case 'auto_z':
      return ONLY_ON_EPSON;
  }
}

const programmed = (...commands: string[]) => ['CLEAR', 'RESPRN', 'PROG', ...commands, 'CHIAVE REG'];

/**
 * Date and time are entered in two passes, the second opened by its own PROG. 5 March 2026 at
 * 20:30 is entered as 050326 and then as 2030.
 */
function clockCommands({ year, month, day, hour, minute }: ConfigDateTime): string[] {
  const enter = (...parts: number[]) => `INP NUM=${parts.map(twoDigits).join('')}, TERM=145`;
  return programmed(
    'INP NUM=11, TERM=147',
    'INP TERM=145',
    enter(day, month, year % 100),
    'INP TERM=145',
    'INP TERM=146',
    'PROG',
    'INP NUM=12, TERM=147',
    'INP TERM=145',
    enter(hour, minute),
    'INP TERM=146',
  );
}

/**
 * A rate of 2200 for slot 1 becomes PIVA NR=1, ALIQ=22. A kind that has no commands throws with
 * its refusal as the message, before anything is sent.
 */
function commandsOf(change: RtConfigChange): string[] {
  switch (change.kind) {
    case 'datetime':
      return clockCommands(parseConfigDateTime(change.at)!);
    case 'vat_rate':
      return programmed(`PIVA NR=${change.index}, ALIQ=${change.vatBasisPoints / 100}`);
    case 'department':
      return programmed(`PREP NR=${change.department}, DES='${change.description}', IVA=${change.vatIndex}`);
    case 'ereceipt':
      return [setEreceipts(change.enabled)];
    default:
      throw new Error(`${change.kind}: ${ditronRefusalOf(change)}`);
  }
}

/** Sets what `ditronRefusalOf` has found nothing against. */
export async function writeChange(line: WecLine, change: RtConfigChange): Promise<ConfigResult> {
  // CONFIG_OK is returned only once the send has resolved; when it fails, the error goes on to the
  // caller.
  await line.send(commandsOf(change));
  return CONFIG_OK;
}
