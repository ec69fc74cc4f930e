import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { tween, tweens } from "#engine/tween";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { AudioHelper } from "#scripts/client_core/assets/audio_helper";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { I18N } from "#scripts/client_core/texts/i18n";
import type { DungeonReward } from "#scripts/commons/dungeons/dungeon_rewards";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { Const } from "#scripts/global/definitions/const2";
import { GF } from "#scripts/global/definitions/global_functions";
import { RewardItem } from "#scripts/global/items/reward_item";
import { RewardItemFactory } from "#scripts/global/items/reward_item_factory";
import { PopUp } from "#scripts/global/windows/pop_up";

export interface DungeonResult {
  id: number;
  lv: number;
  rewards: readonly DungeonReward[];
  closeCallBack?(): void;
  sweepCount?: number;
  isSweep?: boolean;
  /** Text above the rewards of a special fight. `defaultText` if missing. */
  dest?: string | null;
}

/** Seconds between two rewards. */
const REWARD_INTERVAL_SECONDS = 0.08;

/** The rewards of a dungeon that was won or swept. */
@component("dungeon_result_window")
export class DungeonResultWindow extends PopUp {
  static readonly resPath: string = "prefab/hall/dungeon/dungeon_result_window";
  /**
   * Load the prefab of the rewards first. Otherwise they would appear late when the window opens for the
   * first time.
   */
  static readonly dependentAssets = [{ path: RewardItem.resPath, type: "prefab" }];

  @ncg("window.picture:spr") image: Sprite;
  @ncg("window.name:lab") nameLabel: Label;
  @ncg("window.level:lab") levelLabel: Label;
  @ncg("window.sweeps") sweeps: Node;
  @ncg("window.sweeps.text:lab") sweepsLabel: Label;
  @ncg("window.more:lab") moreLabel: Label;
  @ncg("window.rewards") rewardList: Node;

  /** Default text above the rewards. */
  protected readonly defaultText: string = "i18n_341";

  override onShow(result: DungeonResult) {
    const { id, lv, rewards, isSweep, sweepCount = 1, dest } = result;
    AudioHelper.playEffect(Const.Music.Complete);
    GF.setTexture(this.image, `${Const.DungeonPath}dungeon_icon_${id}`);
    this.nameLabel.text = ConfigLoad.DungeonListData.getOne(id)?.ZoneName ?? "";
    this.levelLabel.text = `i18n_12 ${lv}`;
    this.sweeps.active = Boolean(isSweep);
    this.sweepsLabel.text = I18N.getCfgString("i18n_333").replace("N", `${sweepCount}`);
    this.moreLabel.text = dest ?? this.defaultText;
    RewardItemFactory.putFromParent(this.rewardList);
    for (const [index, { item, count }] of rewards.entries())
      RewardItemFactory.createItem({
        parent: this.rewardList,
        data: { item, count },
        callback: (cell) => cell && popOut(cell.node, 0.2 + index * REWARD_INTERVAL_SECONDS),
      });
  }

  override onClose() {
    (this.showParam as DungeonResult | undefined)?.closeCallBack?.();
  }

  override onHideFinish() {
    for (const { node } of this.rewardList.getComponentsInChildren(RewardItem)) {
      tweens.stopTarget(node);
      node.scale = 1;
    }
    RewardItemFactory.putFromParent(this.rewardList);
  }

  @ccg("window.ok:but")
  onClickOk() {
    this.close();
  }
}

function popOut(node: Node, delay: number) {
  node.scale = 0;
  tween(node).delay(delay).to(0.12, { scale: 1.2 }, { easing: "quadOut" }).to(0.08, { scale: 1 }).start();
}
