/** Builds the client into `dist/`, where the server looks for it. */
import { installPackages } from "./install.mjs";

installPackages();
console.log("Building the client ...");
const { build } = await import("vite");
await build({ logLevel: "warn" });
