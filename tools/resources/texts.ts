/** The column of the text files from which each language table is made, by the table's name. */
const LANGUAGE_BY_TABLE = {
  i18enConfigData: "en",
  i18en_zhConfigData: "zh",
  i18en_ptConfigData: "pt",
  i18zhConfigData: "zh",
  i18zh_twConfigData: "zh_tw",
};

type Row = [id: number, key: string, text: string];

function parseRows(file: string) {
  return file
    .replace(/\r?\n$/, "")
    .split(/\r?\n/)
    .map((line) => line.split("\t"));
}

/** Matches the space in "4 s", because no line may break between a number and its unit. */
const SPACE_BEFORE_UNIT = /(?<=[\d}]) (?=(s|min|h|m)(?!\p{L}))/gu;
const NO_BREAK_SPACE = "\u00a0";

/** Checks that a text file begins with the names of its columns. Otherwise its first text would be lost. */
export function checkHeader(file: string) {
  if (!file.startsWith("key\t")) throw new Error('the first line must name the columns and begin with "key"');
  return file;
}

/**
 * Makes the tables of `LANGUAGE_BY_TABLE` from the text files, whose columns have the same order. Missing
 * translations are in English. Cells keep spaces at both ends, because some texts need them.
 */
export function createLanguageTables(files: string[]): Record<string, [string[], ...Row[]]> {
  const [head] = parseRows(files[0]);
  const rows = files.flatMap((file) => parseRows(file).slice(1));
  const english = head.indexOf("en");
  const createRows = (language: string) => {
    const column = head.indexOf(language);
    if (column < 0) throw new Error(`the texts have no column "${language}"`);
    return rows.map((cells): Row => {
      const text = (cells[column] || cells[english] || "").replace(SPACE_BEFORE_UNIT, NO_BREAK_SPACE);
      return [Number.parseInt(cells[0].slice("i18n_".length), 10), cells[0], text];
    });
  };
  return Object.fromEntries(
    Object.entries(LANGUAGE_BY_TABLE).map(([name, language]) => [
      name,
      [["ID", "KeyID", "Desc"], ...createRows(language)],
    ]),
  );
}
