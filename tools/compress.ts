import { existsSync } from "node:fs";
import { readdir, readFile } from "node:fs/promises";
import { join } from "node:path";
import { promisify } from "node:util";
import { brotliCompress, constants, gzip } from "node:zlib";
import { writeFileAtomically } from "./write_file_atomically.ts";

const compressBrotli = promisify(brotliCompress);
const compressGzip = promisify(gzip);
const { BROTLI_PARAM_QUALITY: QUALITY, BROTLI_PARAM_SIZE_HINT: SIZE } = constants;

/** Puts compressed copies next to each text file of a folder, so that the server only has to select one. */
export async function compressTexts(folder: string) {
  const files = await readdir(folder, { recursive: true });
  const texts = files.filter((file) => /\.(html|css|js|json|txt|svg)$/.test(file));
  await Promise.all(texts.map((file) => compress(join(folder, file))));
}

async function compress(file: string) {
  // Skip files that already have copies. Only the index files keep their names when their content changes.
  if (existsSync(`${file}.gz`) && !/index\.(html|json)$/.test(file)) return;
  const text = await readFile(file);
  writeFileAtomically(
    `${file}.br`,
    await compressBrotli(text, { params: { [QUALITY]: 10, [SIZE]: text.length } }),
  );
  writeFileAtomically(`${file}.gz`, await compressGzip(text, { level: 9 }));
}
