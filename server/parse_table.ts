/** Parses the file of a table. The error of a damaged one names the line. */
export function parseTable(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch (error) {
    throw new Error(`line ${findBrokenLine(text)}: ${(error as Error).message}`);
  }
}

/** Returns the number of the first line that isn't a row followed by a comma. Each row has its own line. */
function findBrokenLine(text: string) {
  const [, ...lines] = text.split("\n");
  const isBroken = (line: string) => !isValid(`[${line}0]`) && !isValid(`{${line}"":0}`);
  return lines.findIndex(isBroken) + 2;
}

function isValid(json: string) {
  try {
    JSON.parse(json);
    return true;
  } catch {
    return false;
  }
}
