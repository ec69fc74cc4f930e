import { existsSync } from "node:fs";
import { readdir, readFile } from "node:fs/promises";
import { join } from "node:path";
import { promisify } from "node:util";
import { brotliCompress, constants, gzip } from "node:zlib";
import { replaceFile } from "./replace_file.ts";

const brotli = promisify(brotliCompress);
const zip = promisify(gzip);
const { BROTLI_PARAM_QUALITY: QUALITY, BROTLI_PARAM_SIZE_HINT: SIZE } = constants;

/** Puts a compressed twin beside each text of a folder, so that the server only picks one. */
export async function compressTexts(folder: string) {
  const files = await readdir(folder, { recursive: true });
  const texts = files.filter((file) => /\.(html|css|js|json|txt|svg)$/.test(file));
  await Promise.all(texts.map((file) => compress(join(folder, file))));
}

async function compress(file: string) {
  // Names tell the content; only these two keep theirs when it changes.
  if (existsSync(`${file}.gz`) && !/index\.(html|json)$/.test(file)) return;
  const text = await readFile(file);
  replaceFile(`${file}.br`, await brotli(text, { params: { [QUALITY]: 10, [SIZE]: text.length } }));
  replaceFile(`${file}.gz`, await zip(text, { level: 9 }));
}
