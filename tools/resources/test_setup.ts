import { buildResources } from "./build.ts";

/** Tests read the resources as the client gets them. */
export function setup() {
  buildResources();
}
