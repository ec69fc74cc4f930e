import { buildResources } from "./build.ts";

/** Builds the resources, because tests read them in the same form as the client. */
export function setup() {
  buildResources();
}
