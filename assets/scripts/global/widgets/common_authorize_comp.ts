import { component } from "#engine/component";
import { type Node, NodeEvent } from "#engine/node";
import { core } from "#scripts/client_core/modules/core_module";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { BaseComponent } from "#scripts/client_core/screens/base_component";

interface Authorization {
  /** Lies below, and gets the same touch. */
  targetNode: Node;
  [option: string]: unknown;
}

/** Lies over a button until it is touched: then the platform asks the player for name and face, once. */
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
