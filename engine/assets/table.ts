type Table = readonly (readonly unknown[])[];

/** The names of the columns, then the rows. */
const isTable = (value: unknown): value is Table => Array.isArray(value) && Array.isArray(value[0]);

/** Before the name of a column in which each number is told by its distance from the one above: mostly a small one. */
const STEPS = "+";
/** Larger ones might lose their last digits. */
const LARGEST = 2 ** 52;

const isWhole = (value: unknown): value is number =>
  Number.isInteger(value) && Math.abs(Number(value)) < LARGEST;

/**
 * Tables travel column by column, for what is alike lies together then: compressed they are little more than half as
 * long. Whatever has another form stays as it is.
 */
export function packTable(table: unknown): unknown {
  if (!isTable(table)) return table;
  const [names, ...rows] = table;
  if (rows.some(({ length }) => length !== names.length)) throw new Error("a row has not one value a column");
  return names.map((name, column) => {
    const values = rows.map((row) => row[column]);
    if (!values.every(isWhole)) return [name, ...values];
    return [`${STEPS}${name}`, ...values.map((value, row) => value - (values[row - 1] ?? 0))];
  });
}

export function unpackTable(packed: unknown): unknown {
  if (!isTable(packed)) return packed;
  const columns = packed.map(([name, ...values]) => {
    if (!String(name).startsWith(STEPS)) return [name, ...values];
    let sum = 0;
    return [String(name).slice(STEPS.length), ...values.map((step) => (sum += step as number))];
  });
  return columns[0].map((_, row) => columns.map((values) => values[row]));
}
