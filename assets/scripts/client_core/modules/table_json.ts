/**
 * Turns a data table into one record a row. A table file holds a list: the column names first, then the
 * rows with their values in that order. Whatever has another form stays as it is.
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

/** Fills "{0}", "{1}" and so on with the values; a place without a value stays to be seen. */
export function vk_format(text: string, ...values: unknown[]): string {
  return text.replace(/\{(\d+)\}/g, (place, index) => (index in values ? String(values[index]) : place));
}
