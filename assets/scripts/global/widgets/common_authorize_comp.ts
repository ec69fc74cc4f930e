import { component } from "#engine/component";
import { type Node, NodeEvent } from "#engine/node";
import { core } from "#scripts/client_core/modules/core_module";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { BaseComponent } from "#scripts/client_core/screens/base_component";

interface Authorization {
  /** The covered node, which receives the same touch. */
  targetNode: Node;
  [option: string]: unknown;
}

/**
 * Covers a button until it is touched. The touch lets the platform ask the player for their name and avatar.
 */
@component("common_authorize_comp")
export class CommonAuthorizeComp extends BaseComponent {
  initComp(options: Authorization) {
    this.node.once(
      NodeEvent.touchEnd,
      () => {
        UserInfo.isAuthorizeClicked = true;
        core.SNSUserInfo.checkUserInfoScopeState(options);
        this.node.destroy();
      },
      this,
    );
  }
}
