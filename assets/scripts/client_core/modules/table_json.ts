/**
 * Converts a data table into one record per row. The table is a list: first the column names, then the rows
 * with values in the same order. Anything else is returned unchanged.
 */
export function covertJson<Converted = unknown>(table: unknown): Converted {
  if (!Array.isArray(table) || !Array.isArray(table[0])) return table as Converted;
  const [columns, ...rows] = table as [string[], ...unknown[][]];
  const records = rows.map((row) => {
    const record: Record<string, unknown> = {};
    for (let i = 0; i < Math.min(row.length, columns.length); i++) record[columns[i]] = row[i];
    return record;
  });
  return records as Converted;
}

/** Replaces "{0}", "{1}" and so on with the values. A placeholder without a value stays in the text. */
export function vk_format(text: string, ...values: unknown[]): string {
  return text.replace(/\{(\d+)\}/g, (placeholder, index) =>
    index in values ? String(values[index]) : placeholder,
  );
}
