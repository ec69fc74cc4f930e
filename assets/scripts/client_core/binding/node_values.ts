import type { AssetType } from "#engine/assets/resource_index";
import { toColor } from "#engine/color";
import { AssetsLoader } from "#scripts/client_core/assets/assets_loader";
import { Log } from "#scripts/client_core/reports/log";

/** A value written as plain data: `{ res }` is an asset, `{ __type__ }` a value of the engine. */
interface WrittenValue {
  res?: string;
  __type__?: string;
  r?: number;
  g?: number;
  b?: number;
  a?: number;
}

/**
 * Returns the path and type with which to find an asset. Images keep their extension, other assets lose it
 * and have no type.
 */
export function getResUrlType(path: string): { path: string; type?: AssetType } {
  if (/\.(png|jpg)$/.test(path)) return { path, type: "frame" };
  return { path: path.split(".")[0].replace(/^resources\//, "") };
}

function getLoadedAsset(res: string) {
  const { path, type } = getResUrlType(res);
  const asset = AssetsLoader.getRes(path, type);
  if (!asset) Log.e("NodeParser", "getRes error:", res);
  return asset;
}

function readValue(value: unknown) {
  if (typeof value !== "object" || value === null) return value;
  const { res, __type__: type, r = 0, g = 0, b = 0, a } = value as WrittenValue;
  if (res) return getLoadedAsset(res);
  if (type === undefined) return value;
  return type === "Color" ? toColor(r, g, b, a) : undefined;
}

/** Assigns values to a component. Assets and colors that are written as plain data are converted first. */
export function initParams(component: object, values: Record<string, unknown>) {
  for (const [field, value] of Object.entries(values)) {
    (component as Record<string, unknown>)[field] = Array.isArray(value)
      ? value.map(readValue)
      : readValue(value);
  }
}
