/** One question of a work's checklists, with its answers. */
export interface ReportField {
  label: string;
  kind: 'yes_no' | 'choice' | 'multi_choice' | 'text' | 'number' | 'photo' | 'signature';
  unit: string | null;
  /** What the office wants the report to say, by answer; for numbers by the key "number". */
  phrases: Readonly<Record<string, string>>;
  answers: readonly ReportAnswer[];
}

export interface ReportAnswer {
  /** Null for an answer about the work as a whole. */
  assetCode: string | null;
  /** Null for an answer that was taken back. */
  value: string | readonly string[] | null;
}

export interface ReportNote {
  body: string;
  inReport: boolean;
}

export const REPORT_NUMBER_PLACEHOLDER = '{numero}';
export const REPORT_ASSET_PLACEHOLDER = '{bene}';

const YES_NO_TEXT = new Map([
  ['yes', 'Sì'],
  ['no', 'No'],
]);

/** The report as the customer reads it, one sentence a line; null while there is nothing to tell. */
export function composeWorkReport(fields: readonly ReportField[], notes: readonly ReportNote[]): string | null {
  const noteLines = notes.filter(({ inReport }) => inReport).map(({ body }) => body.trim());
  const lines = [...fields.flatMap(fieldLines), ...noteLines].filter((line) => line !== '');
  return lines.length > 0 ? lines.join('\n') : null;
}

/** What several assets have in common is written once. */
function fieldLines(field: ReportField): string[] {
  const assetsByLine = new Map<string, Set<string>>();
  for (const { assetCode, value } of field.answers) {
    for (const line of answerLines(field, value)) {
      const assets = assetsByLine.get(line) ?? new Set();
      if (assetCode) assets.add(assetCode);
      assetsByLine.set(line, assets);
    }
  }
  return [...assetsByLine].map(([line, assets]) => nameAssets(line, [...assets]));
}

function nameAssets(line: string, codes: readonly string[]): string {
  if (line.includes(REPORT_ASSET_PLACEHOLDER)) {
    return line
      .replaceAll(REPORT_ASSET_PLACEHOLDER, () => codes.join(', '))
      .replace(/\s{2,}/g, ' ')
      .trim();
  }
  return codes.length > 1 ? `${line} (${codes.length} beni)` : line;
}

function answerLines(field: ReportField, value: ReportAnswer['value']): string[] {
  const label = field.label.trim();
  const phraseOf = (key: string) => (Object.hasOwn(field.phrases, key) ? field.phrases[key]!.trim() : '');
  const labelled = (answer: string) => `${label}: ${answer}`;

  if (field.kind === 'multi_choice') {
    if (!value || typeof value === 'string') return [];
    const phrases = value.map(phraseOf).filter((phrase) => phrase !== '');
    const others = value.filter((option) => phraseOf(option) === '');
    return others.length > 0 ? [...phrases, labelled(others.join(', '))] : phrases;
  }
  if (typeof value !== 'string') return [];
  switch (field.kind) {
    case 'yes_no': {
      const answer = YES_NO_TEXT.get(value);
      const line = phraseOf(value) || (answer && labelled(answer));
      return line ? [line] : [];
    }
    case 'choice':
      return [phraseOf(value) || labelled(value)];
    case 'text':
      return value.trim() ? [labelled(value.trim())] : [];
    case 'number': {
      const number = value.replace('.', ',');
      const phrase = phraseOf('number').replaceAll(REPORT_NUMBER_PLACEHOLDER, () => number);
      return [phrase || labelled(`${number} ${field.unit?.trim() ?? ''}`.trimEnd())];
    }
    default:
      return [];
  }
}
