import { twoDigits } from '../../readings/config-values';
import type { RtSettings } from '../../readings/records';
import { dayOpenIn } from '../answer';
import { GET_DATE, QUERY_RT_STATUS } from '../commands';
import type { EpsonLine } from '../epson-line';
import { HEADER_LINES, VAT_GROUPS } from '../setup/limits';
import { numberAt, rtClockOf } from './columns';
import { createProbe, type Probe } from './probe';
import { SWITCHES } from './switches';

const DEPARTMENTS_SHOWN = 10;

export async function readSettings(line: EpsonLine, now: () => Date): Promise<RtSettings> {
  const probe = createProbe(line, '[epson] readSettings: comando fallito');
  const unreadable: string[] = [];
  const field = <Value>(name: string, value: Value | null): Value | null => {
    if (value === null) unreadable.push(name);
    return value;
  };
  const dayOpen = field('dayOpen', dayOpenIn((await probe.ask(QUERY_RT_STATUS)).answer));
  const rtDateTime = field('rtDateTime', rtClockOf((await probe.ask(GET_DATE)).answer));
  const headerLines = field('headerLines', await readHeader(probe));
  const vatRates = field(
    'vatRates',
    await readEach(VAT_GROUPS, async (index) => {
      const vatBasisPoints = numberAt((await probe.directIo('4205', twoDigits(index))).data, 2, 6);
      return vatBasisPoints === null ? null : { index, vatBasisPoints };
    }),
  );
  const departments = field(
    'departments',
    await readEach(DEPARTMENTS_SHOWN, async (department) => {
      const { data } = await probe.directIo('4202', twoDigits(department));
      const vatIndex = numberAt(data, 50, 52);
      return vatIndex === null ? null : { department, description: data.slice(2, 22).trimEnd(), vatIndex };
    }),
  );

  const switches: Record<string, unknown> = {};
  for (const [name, { code, ask, parse }] of Object.entries(SWITCHES)) {
    const { kind, data } = await probe.directIo(code, ask);
    if (kind !== 'refused') switches[name] = field(name, parse(data));
  }
  return {
    readAt: now().toISOString(),
    rtDateTime,
    dayOpen,
    headerLines,
    vatRates,
    departments,
    switches: switches as RtSettings['switches'],
    unreadable,
  };
}

/** All of them from 1 on, or null. */
async function readEach<Row>(count: number, read: (index: number) => Promise<Row | null>): Promise<Row[] | null> {
  const rows: Row[] = [];
  for (let index = 1; index <= count; index++) {
    const row = await read(index);
    if (row === null) return null;
    rows.push(row);
  }
  return rows;
}

/** Printers with a shorter header refuse the lines beyond it. */
async function readHeader(probe: Probe): Promise<string[] | null> {
  const lines: string[] = [];
  for (let index = 1; index <= HEADER_LINES; index++) {
    const { kind, data } = await probe.directIo('3216', twoDigits(index));
    if (kind === 'silent') return null;
    if (!data.startsWith(twoDigits(index))) break;
    lines.push(data.slice(2, 42).trimEnd());
  }
  return lines.length === 0 ? null : lines.slice(0, lines.findLastIndex((line) => line !== '') + 1);
}
