import { readFileSync } from "node:fs";
import { join } from "node:path";
import type { Plugin } from "vite";

const WORKER_FILE = "written_files_worker.js";
const source = readFileSync(join(import.meta.dirname, "../engine/update", WORKER_FILE), "utf8");

/** Puts the service worker for updates next to the page, because browsers limit it to its own folder. */
export function updateWorker(): Plugin {
  return {
    name: "update-worker",
    configureServer({ middlewares }) {
      middlewares.use(`/${WORKER_FILE}`, (_request, response) => {
        response.setHeader("content-type", "text/javascript").end(source);
      });
    },
    generateBundle() {
      this.emitFile({ type: "asset", fileName: WORKER_FILE, source });
    },
  };
}
