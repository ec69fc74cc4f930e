import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GameDataSubscribe } from "#scripts/commons/events/gamedata_subscribe";
import { SystemLock } from "#scripts/game_data/systemLock";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { TerritoryManager } from "./gamedata_territory";

/** Button on the homeland page that leads to the player's camp. */
@component("territory_entrance")
export class TerritoryEntrance extends BaseComponent {
  /** Shown on servers without camps. */
  @ncg("lock_view") closedMark: Node;
  @ncg("lock") lock: Node;
  @ncg("lock.layout.lock_des:lab") lockText: Label;

  override onLoad() {
    super.onLoad();
    this.closedMark.active = !TerritoryManager.isOpenServer();
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, this.showLock, this);
  }

  override onEnable() {
    super.onEnable();
    this.showLock();
  }

  @ccg("open")
  onClickOpen() {
    TerritoryManager.gotoMineTerritory();
    GameDataSubscribe.subTeam();
  }

  private showLock() {
    this.lock.active = !TerritoryManager.isLiegeUnlock();
    this.lockText.text = SystemLock.getDesc(SystemTargetType.LandVassal);
  }
}
