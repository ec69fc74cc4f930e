import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import type { FieldStateConfig } from "#scripts/battle/definitions/battle_rows";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";
import { AppConst } from "#scripts/protocol/app_const";
import { FightEventType } from "./fight_events";
import { TitleControl } from "./fight_title_view";

const { DungeonTypeBossRush, DungeonTypeCoin, DungeonTypeRemains, DungeonTypeLamp } = AppConst;

/** Number of stages in a dungeon, by kind of fight. */
const STAGE_COUNTS: Readonly<Record<number, number | undefined>> = {
  [DungeonTypeBossRush]: 10,
  [DungeonTypeRemains]: 5,
};

/** Dungeons that are given up when the time runs out. */
const TIMED_DUNGEONS: readonly number[] = [DungeonTypeBossRush, DungeonTypeRemains];

/**
 * Fills the HUD in a dungeon: its level, the time left, and either the stages or the coins won from the boss.
 * The Lamp Trial only has a title and the time.
 */
@component("FightDungeonTitleView")
export class FightDungeonTitleView extends TitleControl {
  @ncg({ path: "layout.dungeon.pro", type: "Label" }) progressLabel: Label;
  @ncg({ path: "layout.dungeon.icon", type: "Sprite" }) icon: Sprite;
  private coins = 0;
  private type = 0;

  override onLoad() {
    super.onLoad();
    Notifier.listen(FightEventType.COIN_BOSS_HP_CHANGE, this.onCoinBoss, this);
  }

  override onBegin(stage: FieldStateConfig, duration: number) {
    const { view } = this;
    this.coins = 0;
    this.type = stage.Type;
    view.layout.active = true;
    if (this.type === DungeonTypeCoin) {
      view.coin.active = true;
      view.coinCountLabel.text = "";
    } else if (this.type !== DungeonTypeLamp) this.showProgress(stage);
    const level = this.type === DungeonTypeLamp ? "" : ` ${ConfigLoad.DungeonListData.selectedLv}`;
    view.whiteLabel.text = `${stage.Title}${level}`;
    this.startCountdown(duration);
  }

  override onEnd() {
    super.onEnd();
    this.type = 0;
  }

  protected override tick(seconds: number) {
    if (this.isRunning && this.type === DungeonTypeCoin)
      this.view.coinCountLabel.text = Util.formatNumber(this.coins);
    super.tick(seconds);
  }

  protected override onTimeOut() {
    if (TIMED_DUNGEONS.includes(this.type)) Notifier.trigger(GameEventType.DUNGEON_TIME_OUT);
  }

  private showProgress({ ID, Type }: FieldStateConfig) {
    this.progressLabel.text = `${ConfigLoad.FieldStateData.getStageById(ID) ?? 0}/${STAGE_COUNTS[Type] ?? 0}`;
    GF.setTexture(this.icon, `fight/view_img/dunge_${Type}`, () => {
      if (this.type === Type) this.view.dungeon.active = true;
    });
  }

  private onCoinBoss({ hp, maxHp }: { hp: number; maxHp: number }) {
    const reward = ConfigLoad.DungeonListData.getNowReward()?.count ?? 0;
    this.coins = maxHp > 0 ? Math.floor(((maxHp - hp) / maxHp) * reward) : 0;
  }
}
