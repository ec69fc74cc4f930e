import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { RichText } from "#engine/widgets/rich_text";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GameDataGoods } from "#scripts/game_data/gamedata_goods";
import { parseItems } from "#scripts/game_data/tables/items";
import { Const } from "#scripts/global/definitions/const2";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { openWindow } from "#scripts/global/windows/open_window";
import { DigTreasureData } from "./dig_treasure_data";
import { formatColoredText, formatLayerTitle } from "./layer_title";

/** A chest that the player gets for clearing a certain layer. */
@component("dig_treasure_reward_cell")
export class DigTreasureRewardCell extends BaseComponent {
  @ncg({ path: "root.box", type: "Sprite" }) box: Sprite;
  @ncg("root.level.text:ric") title: RichText;
  @ncg({ path: "root.mask", type: "Sprite" }) mask: Sprite;
  @ncg("root.lock") lock: Node;
  @ncg("root.receive") received: Node;
  @ncg("root.red") redpoint: Node;
  private layer = 0;
  private rewards: readonly string[] = [];
  private boxImagePath = "";

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.TREASURE_UPDATE_TOTAL_REWARD, this.showState, this);
    Notifier.listen(GameEventType.TREASURE_RECEIVE_TOTAL_REWARD, this.showState, this);
  }

  init(layer: number, rewards: readonly string[], box: string) {
    this.layer = layer;
    this.rewards = rewards;
    this.boxImagePath = Const.BoxPath + box;
    for (const sprite of [this.box, this.mask]) GF.setTexture(sprite, this.boxImagePath);
    this.showState();
  }

  @ccg("root.box")
  onClickBox() {
    if (this.mask.node.active) {
      const item = parseItems(this.rewards);
      return openWindow("com_box_tip_window", { title: "i18n_376", icon_path: this.boxImagePath, item });
    }
    GameDataGoods.getOptionalBoxIdx(this.rewards, ({ selectIdx }) =>
      DigTreasureData.requestReceiveTotalReward(this.layer, selectIdx),
    );
  }

  private showState() {
    const { layer } = this;
    const hunt = DigTreasureData.getTreasureHuntMgr();
    const isClaimed = hunt?.TotalRewardsRecords.get(layer) === 1;
    const isReached = (hunt?.MaxLevel ?? 0) >= layer;
    this.title.text = isClaimed ? formatColoredText("#aeaeac", "i18n_210") : formatLayerTitle(layer);
    this.mask.node.active = isClaimed || !isReached;
    this.received.active = isClaimed;
    this.lock.active = !isClaimed && !isReached;
    this.redpoint.active = !isClaimed && isReached;
  }
}
