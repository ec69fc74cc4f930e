import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { ButtonEventInterface, showRefusal } from "#scripts/game_data/button_event_behavior";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { COIN_ID, GEM_ID } from "#scripts/global/definitions/currencies";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";
import { parseRewards } from "#scripts/global/items/reward_entry";
import { FlyAnimType } from "#scripts/global/widgets/fly_anim";
import { PopUp } from "#scripts/global/windows/pop_up";
import { runExclusively } from "#scripts/protocol/run_exclusively";
import { getBonusPercentage } from "../bonus_percentage";

type Box = TableRow<"FlyBoxConfigData">;

const GEMS_PLACEMENT = 162;
const BUFF_PLACEMENT = 163;
const ICON_COUNT = 5;
/** Image numbers of the chests, by color. */
const chestImageNumbers = { blue: 3, purple: 4, red: 7 };

/** Shows the content of a flying chest, and the ad that opens it. */
@component("fly_box_ad_window")
export class FlyBoxADWindow extends PopUp {
  static readonly resPath = "prefab/hall/fly_box/fly_box_ad_window";

  @ncg("window.ribbon.title:lab") title: Label;
  @ncg("window.desc:lab") desc: Label;
  @ncg("window.buff_desc:lab") buffLabel: Label;
  @ncg("window.chest:spr") chest: Sprite;
  @ncg("window.item.icon:spr") icon: Sprite;
  @ncg("window.item.value:lab") value: Label;
  @ncg("window.item.count:lab") count: Label;
  @ncg("window.ad:but.face.video") video: Node;
  @ncg("window.ad:but.face.watch") watch: Node;
  @ncg("window.ad:but.face.claim") claim: Node;
  private box: Box;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.FLY_BOX_STATE, this.boxStatus, this);
  }

  override onShow(box: Box) {
    this.box = box;
    const isFree = Boolean(SystemInfo.freedReceive);
    this.title.text = isFree ? "i18n_302" : "i18n_134";
    this.desc.text = isFree ? "i18n_267" : "i18n_379";
    this.claim.active = isFree;
    this.video.active = this.watch.active = !isFree;
    this.showContent(isFree);
  }

  boxStatus() {
    this.close();
  }

  @ccg("window.ad:but")
  onClickSure() {
    return runExclusively(this, () => this.openChest());
  }

  private async openChest() {
    if (GameDataPlayer.getGamePlayer().FlyBoxMgr.BoxExpireTime < ServerTime.getServerTimeMS()) {
      return this.close();
    }
    // Read the position now, because the window closes when the record changes, before the response arrives.
    const startWorldPosOrNode = this.icon.node.worldPosition;
    try {
      const response = await ButtonEventInterface.btnClickEvent(this.box.typeId);
      const [wonReward] = parseRewards(response?.Rewards);
      if (!wonReward) return;
      const flight = {
        flyType: FlyAnimType.Concrete,
        itemId: Number(wonReward.item),
        itemNum: ICON_COUNT,
        startWorldPosOrNode,
      };
      Notifier.trigger(GameEventType.FlyItem, flight);
    } catch (reason) {
      showRefusal(reason);
    }
    if (this.isAlive) this.close();
  }

  @ccg("window.cancel:but")
  onClickCancle() {
    this.close();
  }

  private showContent(isFree: boolean) {
    const { typeId, Count, Attribute, Description } = this.box;
    const isBuff = typeId === BUFF_PLACEMENT;
    this.desc.node.active = !isBuff;
    this.buffLabel.node.active = isBuff;
    this.value.text = isBuff ? getBonusPercentage(Attribute) : "";
    if (isBuff) {
      this.showItem("blue", "images/icon/blessing", `i18n_735(${Count})`);
      this.buffLabel.text = `${isFree ? "i18n_267" : "i18n_861"}:\n${Description}`;
    } else if (typeId === GEMS_PLACEMENT) this.showItem("red", GF.getLocalItemPath(GEM_ID), `${Count}`);
    else
      this.showItem("purple", GF.getLocalItemPath(COIN_ID), Util.formatNumber(Count * getCoinsPerMinute()));
  }

  private showItem(color: keyof typeof chestImageNumbers, icon: string, count: string) {
    GF.setTexture(this.chest, `images/event/chest_${chestImageNumbers[color]}_closed`);
    GF.setTexture(this.icon, icon);
    this.count.text = count;
  }
}

/** Coins per minute at the player's highest stage, including their coin bonus. */
function getCoinsPerMinute() {
  const { MaxProgress, CoinAdditionProp } = GameDataPlayer.getGamePlayer();
  const income = ConfigLoad.FieldStateData.getDataById(MaxProgress)?.CoinIncome ?? 0;
  return income * (CoinAdditionProp.Value + 1);
}
