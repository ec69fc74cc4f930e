import type { ComponentClass } from "#engine/component";
import type { NodeConfig } from "#scripts/client_core/binding/node_config";
import type { BindingConfig } from "#scripts/client_core/binding/obs_config";
import type { UIProps } from "./ui_props_comp";
import type { DependentAsset } from "./view_proxy";

/** Static fields of a screen class. The remote configuration can change each of them. */
export interface ScreenStatics {
  /** Path of the prefab. */
  resPath?: string;
  nodeConfig?: NodeConfig;
  obsConfig?: BindingConfig;
  /** Values of public fields for every new instance. */
  uiProps?: UIProps;
  /** Assets that load before the prefab. */
  dependentAssets?: DependentAsset[];
}

export interface ScreenClass extends ComponentClass, ScreenStatics {
  /**
   * Returns the paths of images and figures that this player will see on the screen, in addition to those in
   * its prefab.
   */
  getImagesToPreload?(): string[];
}

export const StaticPropKeys: readonly (keyof ScreenStatics)[] = [
  "resPath",
  "nodeConfig",
  "obsConfig",
  "uiProps",
  "dependentAssets",
];

/**
 * Returns the values of a static field of a class and its parents, topmost parent first. Child classes also
 * bind what their parents bind.
 */
export function collectStatics<Key extends keyof ScreenStatics>(screen: object, key: Key) {
  const found: NonNullable<ScreenStatics[Key]>[] = [];
  for (let type: object | null = screen.constructor; type; type = Object.getPrototypeOf(type)) {
    const ownValue = Object.hasOwn(type, key) ? (type as ScreenStatics)[key] : undefined;
    if (ownValue) found.unshift(ownValue);
  }
  return found;
}
