import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { openWindow } from "#scripts/global/windows/open_window";
import { PopUp } from "#scripts/global/windows/pop_up";
import { getBonusPercentage } from "../bonus_percentage";
import { blessings, findBlessing, hasPermanentBlessings } from "./blessing_data";
import { BlessingItem } from "./blessing_item";

/** The three blessings, and the permanent bonuses for watching ads. */
@component("blessing_window")
export class BlessingWindow extends PopUp {
  static readonly resPath = "prefab/hall/blessing/blessing_window";
  static override readonly values = ["cellPrefab"];

  @ncg("window.cells") cells: Node;
  @ncg("window.vip:but.level:lab") vipLevel: Label;
  @ncg("window.vip:but.attack:lab") attack: Label;
  @ncg("window.vip:but.life:lab") life: Label;
  @ncg("window.auto_icon") autoIcon: Node;
  @ncg("window.promotion") promotion: Node;
  declare cellPrefab: Prefab;

  override onLoad() {
    super.onLoad();
    // Always hide the offer of the permanent blessings here, because an icon in the hall leads to it.
    this.promotion.active = false;
    Notifier.listen(GameEventType.BLESSING_BUFF_STATE, this.refresh, this);
    for (const { id, placement } of blessings) {
      const blessInfo = findBlessing(id);
      const blessCfg = blessInfo && ConfigLoad.BlessingConfigData.getOne(100 * id + blessInfo.Level);
      if (!blessCfg) continue;
      const cell = this.cells.addChild(GF.instantiate(this.cellPrefab));
      GF.addScriptComponent(cell, BlessingItem).init(placement, { blessInfo, blessCfg });
    }
  }

  override onShow() {
    this.refresh();
  }

  @ccg("window.vip:but")
  onClickVip() {
    openWindow("video_vip_window");
  }

  @ccg("window.promotion.go:but")
  onClickAuto() {
    openWindow("auto_blessing_window");
  }

  private refresh() {
    this.autoIcon.active = hasPermanentBlessings();
    const { Level } = GameDataPlayer.getGamePlayer().BlessMgr.Vip;
    const row = ConfigLoad.VIPConfigData.getOne(Level);
    this.vipLevel.text = `Lv. ${Level}`;
    this.attack.text = `+${getBonusPercentage(row?.Attribute1) || "0%"}`;
    this.life.text = `+${getBonusPercentage(row?.Attribute2) || "0%"}`;
  }
}
