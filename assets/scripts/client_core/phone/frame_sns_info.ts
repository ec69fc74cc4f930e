import { core } from "#scripts/client_core/modules/core_module";

/** What the social platform knows of the player. Phones have none. */
export class SNSUserInfoInterface {
  constructor() {
    core.setModule("SNSUserInfo", this);
  }

  addUserInfoScopeListener(_callback: unknown) {}

  checkUserInfoScopeState(..._args: unknown[]) {}

  /** Tells whether the player has joined the game's club. */
  getGameClubData(callback: (joined: boolean) => void) {
    callback(true);
  }
}

declare module "#scripts/client_core/modules/core_module" {
  interface CoreServices {
    SNSUserInfo: SNSUserInfoInterface;
  }
}
