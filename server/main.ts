import { join } from "node:path";
import { serveFolder } from "./files";
import { Port, type Route } from "./http";

const project = join(import.meta.dirname, "..");
const port = new Port();

/** The client as its files are now; the page reloads when they change. */
async function clientInWork(): Promise<Route> {
  const { createServer } = await import("vite");
  const { middlewares } = await createServer({
    root: project,
    server: { middlewareMode: true, hmr: { server: port.server } },
  });
  return (request, response) => middlewares(request, response);
}

port.route("/", process.argv.includes("--dev") ? await clientInWork() : serveFolder(join(project, "dist")));

const host = process.env.HOST ?? "localhost";
const number = await port.open(Number(process.env.PORT ?? 8080), host);
console.log(`\n  The game is at http://${host}:${number}/\n`);
