import type { ObsConfig } from "./obs_config";

/**
 * Lets a field or a method of a component follow a value of a data object, or with `$this` one of its own:
 *
 *     @ncg("ad:but") @obs(SystemInfo, "showAd") adButton: Button;   // shown while the value is truthy
 *     @obs(UserInfo, "userId") onUserIdUpdate() {}                  // called at once and with each change
 */
export function obs(source: object | string, key: string) {
  return (prototype: object, name: string) => {
    const type = prototype.constructor as { obsConfig?: ObsConfig };
    const own = Object.hasOwn(type, "obsConfig") ? type.obsConfig : undefined;
    type.obsConfig = { config: [...(own?.config ?? []), { name, source, key }] };
  };
}
