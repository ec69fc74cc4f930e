import { type ComponentName, component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import type { RichText } from "#engine/widgets/rich_text";
import type { FieldStateConfig } from "#scripts/battle/definitions/battle_rows";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { GF } from "#scripts/global/definitions/global_functions";
import { AppConst } from "#scripts/protocol/app_const";
import { FightManager } from "./fight_manager";
import { fightPace } from "./fight_pace";

/** Component that fills the HUD, by kind of fight. The other fights have their own screen. */
const controlByFightType: Readonly<Record<number, ComponentName | undefined>> = {
  [AppConst.MainFieldType]: "fight_main_line_title_control",
  [AppConst.TournamentType]: "fight_tournament_title_control",
  [AppConst.DungeonTypeBossRush]: "FightDungeonTitleView",
  [AppConst.DungeonTypeCoin]: "FightDungeonTitleView",
  [AppConst.DungeonTypeRemains]: "FightDungeonTitleView",
  [AppConst.DungeonTypeLamp]: "FightDungeonTitleView",
  [AppConst.GuildBossType]: "FightGuildBossTitleView",
};

/** The HUD above the fight: location, progress and time limit. */
@component("FightTitleView")
export class FightTitleView extends BaseComponent {
  @ncg("sign") sign: Node;
  /** Title, with its own colors. */
  @ncg("sign.name.title:ric") title: RichText;
  /** White text after the title. */
  @ncg("sign.name.white:lab") whiteLabel: Label;
  /**
   * Progress through the stages that lead to a boss. In the championship, the health of the running gloop.
   */
  @ncg({ path: "sign.loop", type: "ProgressBar" }) loop: ProgressBar;
  @ncg("sign.timer") secondTimer: Node;
  @ncg("sign.timer.time:lab") time: Label;
  @ncg("layout") layout: Node;
  @ncg("layout.dungeon") dungeon: Node;
  @ncg("layout.coin") coin: Node;
  @ncg("layout.coin.count:lab") coinCountLabel: Label;
  @ncg("guild_bar") guild: Node;
  private control: TitleControl | undefined = undefined;

  override onLoad() {
    super.onLoad();
    this.clearTitle();
  }

  onBegin(stage: FieldStateConfig, duration: number) {
    const name = controlByFightType[stage.Type];
    const next = name ? GF.addScriptComponent<TitleControl>(this.node, name) : undefined;
    if (next !== this.control) this.control?.onEnd();
    this.control = next;
    this.clearTitle();
    this.sign.active = next !== undefined;
    next?.onBegin(stage, duration);
  }

  onEnd(type?: number, won?: boolean, bossSkin?: number | "") {
    this.control?.onEnd(type, won, bossSkin);
  }

  clearTitle() {
    const { sign, loop, secondTimer, layout, dungeon, coin, guild } = this;
    for (const node of [sign, loop.node, secondTimer, layout, dungeon, coin, guild]) node.active = false;
    sign.x = 0;
    this.title.text = "";
    this.whiteLabel.text = "";
  }
}

/** Seconds between two updates of the time. */
const UPDATE_SECONDS = 0.1;
/** Duration of a stage without a time limit: -1 second in the table, here in milliseconds. */
const NO_DURATION = -1000;

/** Fills the HUD for one kind of fight. */
export abstract class TitleControl extends BaseComponent {
  /** Seconds left. */
  protected countdown = 0;
  protected isRunning = false;

  get view() {
    return this.getComponent(FightTitleView) as FightTitleView;
  }

  abstract onBegin(stage: FieldStateConfig, duration: number): void;

  onEnd(_type?: number, _won?: boolean, _bossSkin?: number | "") {
    this.isRunning = false;
    this.unschedule(this.tick);
  }

  protected startCountdown(duration: number) {
    if (duration !== NO_DURATION) this.countdown = duration / 1000;
    this.isRunning = this.countdown > 0;
    this.view.secondTimer.active = true;
    this.showTime();
    this.schedule(this.tick, UPDATE_SECONDS);
  }

  protected tick(seconds: number) {
    // Stop the countdown after the last hit, even if the server responds late.
    if (!this.isRunning || fightPace.isPaused || FightManager.isDecided()) return;
    this.countdown -= seconds * fightPace.scale;
    this.showTime();
    if (this.countdown > 0) return;
    this.isRunning = false;
    this.onTimeOut();
  }

  protected onTimeOut() {}

  private showTime() {
    this.view.time.text = TimeUtils.getFormatTime2(Math.max(0, this.countdown));
  }
}
