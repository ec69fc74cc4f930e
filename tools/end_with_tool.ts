/**
 * Loaded before a server that a tool starts. Ends it when the tool closes the server's input, which also
 * happens when the tool is killed. Then deletes `TEMPORARY_FOLDER`.
 */
import { rmSync } from "node:fs";

const { TEMPORARY_FOLDER } = process.env;
process.stdin.resume().on("end", () => {
  // Registered last, because the server saves its players once more when it ends.
  if (TEMPORARY_FOLDER) process.on("exit", () => rmSync(TEMPORARY_FOLDER, { recursive: true }));
  process.exit();
});
