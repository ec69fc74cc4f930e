type Table = readonly (readonly unknown[])[];

/** Whether a value is a table: the column names, then the rows. */
const isTable = (value: unknown): value is Table => Array.isArray(value) && Array.isArray(value[0]);

/** Prefix for the name of a column that stores each number as its difference from the one above. */
const DIFFERENCE_PREFIX = "+";
/** Above this, packed numbers could lose their last digits. */
const MAX_EXACT_NUMBER = 2 ** 52;

const isWhole = (value: unknown): value is number =>
  Number.isInteger(value) && Math.abs(Number(value)) < MAX_EXACT_NUMBER;

/**
 * Stores a table column by column, because it compresses to little more than half the size when similar
 * values are adjacent. Data of any other form stays as it is.
 */
export function packTable(table: unknown): unknown {
  if (!isTable(table)) return table;
  const [names, ...rows] = table;
  const badRow = rows.find(({ length }) => length !== names.length);
  if (badRow)
    throw new Error(`row ${badRow[0]} has ${badRow.length} cells, but the table has ${names.length} columns`);
  return names.map((name, column) => {
    const values = rows.map((row) => row[column]);
    if (!values.every(isWhole)) return [name, ...values];
    return [`${DIFFERENCE_PREFIX}${name}`, ...values.map((value, row) => value - (values[row - 1] ?? 0))];
  });
}

export function unpackTable(packed: unknown): unknown {
  if (!isTable(packed)) return packed;
  const columns = packed.map(([name, ...values]) => {
    if (!String(name).startsWith(DIFFERENCE_PREFIX)) return [name, ...values];
    let sum = 0;
    return [String(name).slice(DIFFERENCE_PREFIX.length), ...values.map((step) => (sum += step as number))];
  });
  return columns[0].map((_, row) => columns.map((values) => values[row]));
}
