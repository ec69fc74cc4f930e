import { assets } from "#engine/assets/assets";
import type { Files } from "#engine/assets/files";
import { standIn } from "./stand_in";

/** Folders that the game opens as bundles of their own; a language without pictures of its own is empty. */
const bundles = ["gvg", "i18n_en", "i18n_ja", "i18n_pt"];

/** Opens the resources: their index and, as modules that load by need, prefabs and scenes. */
export async function openResources(files: Files) {
  assets.open(JSON.parse(await files.text("resource_index.json")), files);
  assets.addModules("prefab", "./", import.meta.glob("./*/**/*.ts"));
  assets.addModules("scene", "../scene/", import.meta.glob("../scene/*.ts"));
  for (const name of bundles) assets.addBundle(name);
  assets.standIn = standIn;
}
