import type { RtSettings } from '../../readings/records';
import { numberAt } from './columns';

type Switches = Required<RtSettings['switches']>;

const ON_OFF: Record<string, boolean> = { '1': true, '0': false };
const onOff = (sign: string | undefined) => ON_OFF[sign ?? ''] ?? null;

/** The printer's switches by the command that reads each, in the order in which they are read. */
export const SWITCHES: {
  [Name in keyof Switches]: { code: string; ask: string; parse(data: string): Switches[Name] };
} = {
  ereceipt: {
    code: '1333',
    ask: '01',
    parse(data) {
      const mode = /^..(0[012])/.exec(data)?.[1];
      return mode === undefined ? null : mode !== '00';
    },
  },
  receiptJson: {
    code: '4234',
    ask: '0901',
    parse: (data) => (data.startsWith('0901') ? onOff(data.slice(6).trim()) : null),
  },
  paperSaving: {
    code: '4215',
    ask: '18',
    parse(data) {
      const level = data.startsWith('18') ? numberAt(data, 2, 5) : null;
      return level === 0 || level === 1 || level === 2 ? level : null;
    },
  },
  xBeforeZ: { code: '4214', ask: '53', parse: (data) => (data.startsWith('53') ? onOff(data[2]) : null) },
  autoZ: {
    code: '9213',
    ask: '',
    parse(data) {
      const [, mode, hour, minute] = /^([0-2])[0-2](\d\d)(\d\d)/.exec(data) ?? [];
      if (mode === undefined) return null;
      return mode === '0' ? { enabled: false, time: null } : { enabled: true, time: `${hour}:${minute}` };
    },
  },
  localPdfCopy: { code: '4214', ask: '69', parse: (data) => (data.startsWith('69') ? onOff(data[2]) : null) },
};
