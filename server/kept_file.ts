import { readFileSync } from "node:fs";

/** What a file of the services holds; nothing before there is one. `loss` names what goes with it. */
export function readKept<Content>(file: string, decode: (bytes: Buffer) => unknown, loss: string) {
  const bytes = readIfThere(file);
  try {
    return bytes && (decode(bytes) as Content);
  } catch {
    throw new Error(`${file} cannot be read. Delete it to begin anew, without ${loss}.`);
  }
}

function readIfThere(file: string) {
  try {
    return readFileSync(file);
  } catch (error) {
    const { code, message } = error as NodeJS.ErrnoException;
    if (code === "ENOENT") return undefined;
    // It may well be sound: a missing right is no reason to delete anything.
    throw new Error(`The services need a file that they cannot open: ${message}`);
  }
}
