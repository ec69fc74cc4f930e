import { core } from "#scripts/client_core/modules/core_module";

/** Information from the social platform about the player. Phones have none. */
export class SNSUserInfoInterface {
  constructor() {
    core.setModule("SNSUserInfo", this);
  }

  addUserInfoScopeListener(_callback: unknown) {}

  checkUserInfoScopeState(..._args: unknown[]) {}

  /**
   * Calls back with whether the player has joined the game's club. Always true, unless a platform overrides
   * this.
   */
  getGameClubData(callback: (hasJoined: boolean) => void) {
    callback(true);
  }
}

declare module "#scripts/client_core/modules/core_module" {
  interface CoreServices {
    SNSUserInfo: SNSUserInfoInterface;
  }
}
