import { assets } from "#engine/assets/assets";
import type { Files } from "#engine/assets/files";
import { createItemPlaceholder } from "./item_placeholder";

/**
 * Resource folders that are registered as bundles. The folder of a language is empty if it has no images of
 * its own.
 */
const bundleNames = ["gvg", "i18n_en", "i18n_ja", "i18n_pt"];

/** Opens the resources: their index, and the prefabs and scenes, as modules that load on demand. */
export async function openResources(files: Files) {
  assets.initialize(JSON.parse(await files.readText("resource_index.json")), files);
  assets.addModules("prefab", "./", import.meta.glob("./*/**/*.ts"));
  assets.addModules("scene", "../scene/", import.meta.glob("../scene/*.ts"));
  for (const name of bundleNames) assets.addBundle(name);
  assets.findPlaceholder = createItemPlaceholder;
}
