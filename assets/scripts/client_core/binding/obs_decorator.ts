import type { BindingConfig } from "./obs_config";

/**
 * Binds a field or method of a component to a value of a data object, or of the component itself with
 * `$this`:
 *
 *     @ncg("ad:but") @obs(SystemInfo, "showAd") adButton: Button; // visible while the value is truthy
 *     @obs(UserInfo, "userId") onUserIdUpdate() {} // called immediately and with each change
 */
export function obs(source: object | string, key: string) {
  return (prototype: object, name: string) => {
    const type = prototype.constructor as { obsConfig?: BindingConfig };
    const ownConfig = Object.hasOwn(type, "obsConfig") ? type.obsConfig : undefined;
    type.obsConfig = { config: [...(ownConfig?.config ?? []), { name, source, key }] };
  };
}
