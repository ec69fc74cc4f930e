import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { tween, tweens } from "#engine/tween";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import type { FieldStateConfig } from "#scripts/battle/definitions/battle_rows";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import GameView from "#scripts/client_core/screens/game_view";
import { DisplayType } from "#scripts/client_core/screens/ui_enum";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { FightEventType } from "#scripts/fight/fight_events";
import { FightManager } from "#scripts/fight/fight_manager";
import { fightPace } from "#scripts/fight/fight_pace";
import { showHallBars } from "#scripts/fight/hall_bars";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";
import { BossRace, type Runner } from "./boss_race";
import { BossTeam } from "./boss_team";
import GameDataWorldBoss, { type BossFight } from "./gamedata_worldboss";
import { FIRST_LISTED_RANK, WorldbossRankPlayerItem } from "./worldboss_rank_player_item";

interface BossReport {
  result: BossFight;
  cfg: FieldStateConfig;
  /** Starts the replay. */
  callback(): void;
}

const FINAL_MESSAGE_SECONDS = 1.2;
/** Seconds between two updates of the ranking. */
const UPDATE_SECONDS = 0.25;

/**
 * The HUD of the fight with the world boss: the damage so far, the player's neighbors in the ranking, and the
 * team.
 */
@component("fight_worldboss_view")
export class FightWorldbossView extends GameView {
  static readonly resPath = "fight/views/fight_worldboss_view";
  /** Keeps the fight below this view visible. */
  override displayType = DisplayType.FreeFloat;

  @ncg("sign.head:spr") bossIcon: Sprite;
  @ncg("sign.name:lab") nameLabel: Label;
  @ncg("sign.time:lab") timeLabel: Label;
  @ncg("damage") damageNode: Node;
  @ncg("damage.value:lab") damageLabel: Label;
  @ncg({ list: "board.runner[1-3]", comp: WorldbossRankPlayerItem, type: WorldbossRankPlayerItem })
  rows: WorldbossRankPlayerItem[];
  @ncg({ path: "board.team", comp: BossTeam, type: BossTeam }) team: BossTeam;
  @ncg("board.skip:but") skipButton: Button;
  @ncg("over") finalMessage: Node;
  private race: BossRace;
  private secondsLeft = 0;
  private shownDamage = 0;
  /** Damage according to the server. The replay may miss a hit, so this value is shown at its end. */
  private totalDamage = 0;
  private done: (() => void) | undefined = undefined;
  private isSkipped = false;

  override onShow({ result, cfg, callback }: BossReport) {
    this.unschedule(this.finish);
    this.done = undefined;
    this.isSkipped = false;
    this.finalMessage.active = false;
    this.skipButton.node.active = true;
    this.race = new BossRace(result.RankList, result.Rank);
    this.totalDamage = result.FightDamage;
    this.secondsLeft = cfg.LastTime / 1000;
    this.shownDamage = 0;
    GF.setTexture(this.bossIcon, `images/fight/head/${GameDataWorldBoss.getCurBossId()}`);
    this.nameLabel.text = cfg.Title;
    this.showTime();
    this.showRace();
    Notifier.listen(FightEventType.ARENA_PVP_DAMAGE, this.onDamage, this);
    this.schedule(this.showRace, UPDATE_SECONDS);
    this.team.show(result);
    showHallBars(false);
    callback();
  }

  override onClose() {
    Notifier.ignoreScope(this);
    this.team.stopListening();
    this.unschedule(this.finish);
    this.unschedule(this.showRace);
    tweens.stopTarget(this.damageNode);
    showHallBars(true);
    // Finish now, because another page of the hall may interrupt the final message.
    this.finish();
  }

  override update(seconds: number) {
    if (!this.isShow || fightPace.isPaused || this.done) return;
    this.secondsLeft = Math.max(0, this.secondsLeft - seconds * FightManager.getTimeScale());
    this.showTime();
  }

  /**
   * Shows the final message, then calls `done`. The message is the same after every fight, because no player
   * ever defeats the boss.
   */
  showEnd(done: () => void) {
    this.done = done;
    if (this.isSkipped || !this.isShow) return this.finish();
    this.shownDamage = this.totalDamage;
    this.showRace();
    this.skipButton.node.active = false;
    Object.assign(this.finalMessage, { active: true, scale: 1.6 });
    tween(this.finalMessage).to(0.16, { scale: 1 }, { easing: "backOut" }).start();
    this.scheduleOnce(this.finish, FINAL_MESSAGE_SECONDS);
  }

  @ccg("board.skip:but")
  onSkip() {
    if (this.isSkipped || this.done) return;
    this.isSkipped = true;
    FightManager.jumpFight();
  }

  private onDamage({ teamId, value }: { teamId: number; value: number }) {
    if (teamId !== 0) return;
    this.shownDamage = Math.min(this.totalDamage, this.shownDamage + value);
    tweens.stopTarget(this.damageNode);
    this.damageNode.scale = 1.12;
    tween(this.damageNode).to(0.15, { scale: 1 }).start();
  }

  private readonly finish = () => {
    const { done } = this;
    this.done = undefined;
    done?.();
  };

  private readonly showRace = () => {
    this.damageLabel.text = Util.formatNumber(this.shownDamage);
    const runners = this.race.getRunnersAround(this.shownDamage);
    for (const [i, row] of this.rows.entries()) this.showRunner(row, runners[i]);
  };

  private showRunner(row: WorldbossRankPlayerItem, runner: Runner | undefined) {
    row.node.active = runner !== undefined;
    if (runner) row.updateView(runner.rank - FIRST_LISTED_RANK, runner.entry);
  }

  private showTime() {
    this.timeLabel.text = TimeUtils.getFormatTime2(this.secondsLeft);
  }
}
