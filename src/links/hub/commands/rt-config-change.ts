import { isRecord, type JsonObject } from '../../../domain/json';
import { filledText, instantText } from '../../../domain/json-shape';
import { RT_SWITCH_FLAGS, type RtConfigChange } from '../../../printers/fiscal/readings/configuration';

const LINE_LENGTH = 48;
const HEADER_LINES = 9;
const PAPER_SAVING_LEVELS = [0, 1, 2] as const;

const whole = (value: unknown, from: number, to: number): number | null =>
  Number.isInteger(value) && Number(value) >= from && Number(value) <= to ? Number(value) : null;

const isLine = (value: unknown): value is string => typeof value === 'string' && value.length <= LINE_LENGTH;

type Changes = { [Kind in RtConfigChange['kind']]: Omit<Extract<RtConfigChange, { kind: Kind }>, 'kind'> };

/** Null for a change that breaks a rule. */
const READ: { [Kind in keyof Changes]: (change: JsonObject) => Changes[Kind] | null } = {
  datetime(change) {
    const at = instantText(change.at);
    return at === null ? null : { at };
  },
  vat_rate(change) {
    const index = whole(change.index, 1, 11);
    const vatBasisPoints = whole(change.vatBasisPoints, 0, 10_000);
    return index === null || vatBasisPoints === null ? null : { index, vatBasisPoints };
  },
  department(change) {
    const department = whole(change.department, 1, 10);
    const vatIndex = whole(change.vatIndex, 1, 11);
    const description = isLine(change.description) ? filledText(change.description) : null;
    return department === null || vatIndex === null || description === null
      ? null
      : { department, vatIndex, description };
  },
  header: ({ lines }) =>
    Array.isArray(lines) && lines.length <= HEADER_LINES && lines.every(isLine) ? { lines: [...lines] } : null,
  ereceipt: ({ enabled }) => (typeof enabled === 'boolean' ? { enabled } : null),
  flag(change) {
    const flag = RT_SWITCH_FLAGS.find((name) => name === change.flag);
    return flag && typeof change.enabled === 'boolean' ? { flag, enabled: change.enabled } : null;
  },
  paper_saving(change) {
    const level = PAPER_SAVING_LEVELS.find((known) => known === change.level);
    return level === undefined ? null : { level };
  },
  auto_z: ({ enabled, time }) =>
    typeof enabled === 'boolean' && typeof time === 'string' && /^([01]\d|2[0-3]):[0-5]\d$/.test(time)
      ? { enabled, time }
      : null,
};

const isKind = (kind: unknown): kind is keyof Changes => typeof kind === 'string' && Object.hasOwn(READ, kind);

export function readRtConfigChange(change: unknown): RtConfigChange | null {
  if (!isRecord(change) || !isKind(change.kind)) return null;
  const fields = READ[change.kind](change);
  return fields && ({ kind: change.kind, ...fields } as RtConfigChange);
}
