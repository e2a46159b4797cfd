import { healthOf, type PrinterHealth } from '../readings/printer-health';
import { statusOf, textOf } from './answer';

const NEEDS_Z_CLOSURE = ['61', '70'];

export function healthFrom(status: string, info: string): PrinterHealth {
  const flags = textOf(status, 'printerStatus') ?? '';
  const says = (name: string) => textOf(info, name)?.toUpperCase() === 'SI';
  // A printer that is being tried out is never in service.
  const isDemo = says('demoMode') || says('simulation');
  const fiscalUnit = textOf(info, 'fpuState')?.toUpperCase() ?? 'IN SERVIZIO';
  return healthOf({
    outOfService:
      !isDemo && (fiscalUnit !== 'IN SERVIZIO' || says('certExpired') || says('ejFull') || says('mfExhausted')),
    noPaper: flags[0] === '1' || flags[1] === '1',
    needsZClosure: NEEDS_Z_CLOSURE.includes(statusOf(status) ?? ''),
    paperLow: flags[2] === '1',
  });
}
