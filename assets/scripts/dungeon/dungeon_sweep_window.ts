import { component } from "#engine/component";
import type { EditBox } from "#engine/widgets/edit_box";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import type { NodeConfig } from "#scripts/client_core/binding/node_config";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import type { DungeonListData } from "#scripts/commons/dungeons/dungeon_list_data";
import type { Sweep } from "#scripts/commons/dungeons/dungeon_rewards";
import { Const } from "#scripts/global/definitions/const2";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";
import type { TouchCountNode } from "#scripts/global/widgets/touch_count_node";
import { PopUp } from "#scripts/global/windows/pop_up";
import { AppConst } from "#scripts/protocol/app_const";

interface SweepOffer extends Omit<Sweep, "SweepCount"> {
  config: DungeonListData;
  maxCount: number;
  callback(sweep: Sweep): void;
}

/** Asks how many times to sweep a dungeon, which gives its rewards without a fight. */
@component("dungeon_sweep_window")
export class DungeonSweepWindow extends PopUp {
  static readonly resPath = "prefab/hall/dungeon/dungeon_sweep_window";

  static readonly nodeConfig: NodeConfig = {
    editEvents: [{ node: "window.count", key: "editingDidEnded", handler: "onTyped" }],
  };

  override coverFight = false;

  @ncg("window.picture:spr") image: Sprite;
  @ncg("window.name:lab") nameLabel: Label;
  @ncg("window.level:lab") levelLabel: Label;
  @ncg("window.board.line.icon:spr") rewardIcon: Sprite;
  @ncg("window.board.line.count:lab") rewardCountLabel: Label;
  @ncg({ path: "window.count", type: "EditBox" }) countBox: EditBox;
  @ncg({ path: "window.less", type: "touch_count_node" }) lessButton: TouchCountNode;
  @ncg({ path: "window.more", type: "touch_count_node" }) moreButton: TouchCountNode;
  private offer: SweepOffer;
  private count = 1;

  override onLoad() {
    super.onLoad();
    this.lessButton.setParams({ oneCall: () => this.setCount(this.count - 1) });
    this.moreButton.setParams({ oneCall: () => this.setCount(this.count + 1) });
  }

  override onShow(offer: SweepOffer) {
    this.offer = offer;
    const { Id, Level, config } = offer;
    GF.setTexture(this.image, `${Const.DungeonPath}dungeon_icon_${Id}`);
    this.nameLabel.text = config.getOne(Id)?.ZoneName ?? "";
    this.levelLabel.text = `i18n_12 ${Level}`;
    this.setCount(offer.maxCount);
  }

  onTyped() {
    this.setCount(Number.parseInt(this.countBox.text, 10));
  }

  @ccg("window.max:but")
  onClickMax() {
    this.setCount(this.offer.maxCount);
  }

  @ccg("window.sure:but")
  onClickSure() {
    if (!this.isShow) return;
    const { Id, Level, callback } = this.offer;
    this.close();
    callback({ Id, Level, SweepCount: this.count });
  }

  @ccg("window.cancel:but")
  onClickCancel() {
    this.close();
  }

  private setCount(requestedCount: number) {
    const { Id, Level, config, maxCount } = this.offer;
    this.count = Math.max(1, Math.min(maxCount, requestedCount || 1));
    this.countBox.text = this.count;
    this.lessButton.setAvailable(this.count > 1);
    this.moreButton.setAvailable(this.count < maxCount);
    const { item, count } = config.getRewardCfg(Id, Level);
    GF.setTexture(this.rewardIcon, GF.getLocalItemPath(item));
    // Show only the number of sweeps for the Lamp Trial, because its rewards depend on the damage.
    const isLamp = Id === AppConst.DungeonTypeLampId;
    this.rewardCountLabel.text = isLamp ? `x${this.count}` : Util.formatNumber(count * this.count);
  }
}
