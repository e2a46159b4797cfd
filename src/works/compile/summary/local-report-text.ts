import { isText } from '../../../domain/json-shape';
import type { FieldAnswer, FieldChecklist, FieldChecklistField, FieldWork } from '../../../domain/works/field-work';
import { composeWorkReport, type ReportAnswer, type ReportField } from '../../../domain/works/report/work-report';

const REPORT_KIND: Readonly<Record<FieldChecklistField['kind'], ReportField['kind']>> = {
  YES_NO: 'yes_no',
  CHOICE: 'choice',
  MULTI_CHOICE: 'multi_choice',
  TEXT: 'text',
  NUMBER: 'number',
  PHOTO: 'photo',
  SIGNATURE: 'signature',
};

/** What the customer will read, as far as this device can tell; null while there is nothing to tell. */
export function localReportText(work: FieldWork): string | null {
  const fields = work.checklists.flatMap((group) =>
    group.checklist.fields
      // A kind that came after this version of the till says nothing here.
      .filter(({ kind }) => Object.hasOwn(REPORT_KIND, kind))
      .map((field) => ({
        label: field.label,
        kind: REPORT_KIND[field.kind],
        unit: field.unit,
        phrases: field.reportPhrases ?? {},
        answers: answersTo(work, group, field),
      })),
  );
  return composeWorkReport(fields, work.notes);
}

function answersTo(work: FieldWork, { perAsset }: FieldChecklist, field: FieldChecklistField): ReportAnswer[] {
  if (!perAsset) return reportAnswers(null, field.answer);
  const codes = new Map(work.expectedAssets.map(({ assetId, code }) => [assetId, code ?? assetId]));
  return work.assetChecklists.flatMap(({ assetId, checklist }) => {
    const answered = checklist.fields.find(({ fieldId }) => fieldId === field.fieldId);
    return reportAnswers(codes.get(assetId) ?? null, answered?.answer ?? null);
  });
}

/** None for files that are still to be uploaded. */
function reportAnswers(assetCode: string | null, answer: FieldAnswer | null): ReportAnswer[] {
  const value = answer?.value;
  if (isText(value)) return [{ assetCode, value }];
  return Array.isArray(value) && value.every(isText) ? [{ assetCode, value }] : [];
}
