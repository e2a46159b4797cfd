import { ANALYTICS_EXPORT_SHEETS, type ExportSheetId } from './export-sheets';

/** The sheets and columns that somebody wants in an export. */
export type ExportSelection = { sheet: ExportSheetId; columns: string[] }[];

/** What an export holds as long as nobody has chosen. */
export const legacyExportSelection = (): ExportSelection =>
  ANALYTICS_EXPORT_SHEETS.filter(({ legacy }) => legacy).map(({ id, columns }) => ({
    sheet: id,
    columns: columns.filter(({ legacy }) => legacy).map((column) => column.id),
  }));

/** A selection as it was kept or sent, without what no export has. The first entry of a sheet decides. */
export function sanitizeExportSelection(input: unknown): ExportSelection {
  const selection: ExportSelection = [];
  for (const entry of Array.isArray(input) ? input : []) {
    const sheet = ANALYTICS_EXPORT_SHEETS.find(({ id }) => id === entry?.sheet);
    if (!sheet || !Array.isArray(entry.columns) || selection.some((taken) => taken.sheet === sheet.id)) continue;
    const columns = [...new Set<string>(entry.columns)].filter((id) =>
      sheet.columns.some((column) => column.id === id),
    );
    if (columns.length > 0) selection.push({ sheet: sheet.id, columns });
  }
  return selection;
}
