import { isRecord, nestsTooDeep, parseJson } from '../../../../domain/json';
import type { ZReportSummary } from '../../readings/records';

/** The last Z report as the printer keeps it; null for a text that isn't wholly one. */
export function parseZReportJson(text: string): ZReportSummary | null {
  const report = nestsTooDeep(text) ? null : parseJson(text);
  if (!isRecord(report)) return null;
  const zNumber = textOf(report.zRepNumber);
  const closedAt = textOf(report.recDate);
  const grossCents = hundredthsOf(report.grossDailyAmount);
  const netCents = hundredthsOf(report.netDailyAmount);
  if (!zNumber || !closedAt || Number.isNaN(Date.parse(closedAt)) || grossCents === null || netCents === null) {
    return null;
  }
  const departments = (Array.isArray(report.department) ? report.department : []).map(departmentOf);
  if (departments.includes(null)) return null;
  return {
    zNumber,
    closedAt,
    serialNumber: textOf(report.serialNumber),
    grossCents,
    netCents,
    documentCount: leadingIntegerOf(report.recNumber),
    departments: departments as ZReportSummary['departments'],
  };
}

function departmentOf(entry: unknown): ZReportSummary['departments'][number] | null {
  if (!isRecord(entry)) return null;
  const department = leadingIntegerOf(entry.dep);
  const grossCents = hundredthsOf(entry.grossAmount);
  const netCents = hundredthsOf(entry.netAmount);
  const vatBasisPoints = hundredthsOf(entry.vatRate);
  if (department === null || grossCents === null || netCents === null || vatBasisPoints === null) return null;
  return { department, grossCents, netCents, vatBasisPoints };
}

const textOf = (value: unknown) => (typeof value === 'string' ? value.trim() || null : null);

function leadingIntegerOf(value: unknown): number | null {
  const number = parseInt(textOf(value) ?? '', 10);
  return Number.isNaN(number) ? null : number;
}

/** "12.5" is 1250, whether euros or per cent. */
function hundredthsOf(value: unknown): number | null {
  const [, sign, whole, decimals = ''] = /^(-?)(\d+)(?:\.(\d{1,2}))?$/.exec(textOf(value) ?? '') ?? [];
  if (whole === undefined) return null;
  const hundredths = Number(whole) * 100 + Number(decimals.padEnd(2, '0'));
  return sign ? 0 - hundredths : hundredths;
}
