import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import type { Sprite } from "#engine/widgets/sprite";
import type { FieldStateConfig } from "#scripts/battle/definitions/battle_rows";
import { getGuildBossHealth } from "#scripts/battle/definitions/guild_boss_facts";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { Util } from "#scripts/global/definitions/util";
import { FightEventType } from "./fight_events";
import { TitleControl } from "./fight_title_view";
import { TrailingBar } from "./trailing_bar";

const FIRST_BAR_COLOR = "#eb3c3c";
/** Color of the health bar once at least one whole bar is lost. */
const NEXT_BARS_COLOR = "#ffc23e";

/** Health of a guild's boss, shown as many bars. The whole guild fights it. */
@component("FightGuildBossTitleView")
export class FightGuildBossTitleView extends TitleControl {
  @ncg({ path: "guild_bar.name", type: "Label" }) nameLabel: Label;
  @ncg({ path: "guild_bar.level", type: "Label" }) levelLabel: Label;
  @ncg("guild_bar.count") countNode: Node;
  @ncg({ path: "guild_bar.count.num", type: "Label" }) countLabel: Label;
  @ncg({ path: "guild_bar.progressBar", type: "ProgressBar" }) progressBar: ProgressBar;
  @ncg({ path: "guild_bar.progressBar.bar", type: "Sprite" }) bar: Sprite;
  @ncg("guild_bar.progressBar.bar_bg") trailNode: Node;
  private health: TrailingBar;
  private barHp = 0;
  private damageBefore = 0;

  override onLoad() {
    super.onLoad();
    Notifier.listen(FightEventType.GUILD_BOSS_DAMAGED, this.onDamaged, this);
  }

  override onBegin(stage: FieldStateConfig, duration: number) {
    const guild = getFeature("GuildManager");
    const { id = 0, damage = 0 } = guild.getBattleBossData() ?? {};
    const boss = ConfigLoad.GuildBossConfigData.getOne(id);
    this.barHp = getGuildBossHealth(id);
    this.damageBefore = damage;
    this.health = new TrailingBar(this.progressBar, this.trailNode);
    this.view.guild.active = true;
    this.view.whiteLabel.text = stage.Title;
    this.nameLabel.text = boss?.Name ?? "";
    this.levelLabel.text = String(id);
    this.showDamage(damage, 0);
    this.startCountdown(duration);
  }

  protected override tick(seconds: number) {
    super.tick(seconds);
    const { trail } = this.health;
    // Let the trailing part of the bar catch up faster after a large loss.
    this.health.shrinkTrail(trail > 30 * seconds ? trail / 3 : seconds);
  }

  /** Updates the health. `damage` is the total of this fight so far, not the increase. */
  private onDamaged(damage: number) {
    const totalDamage = damage + this.damageBefore;
    const value = this.getBarValue(totalDamage);
    const lost = this.health.value + this.health.trail - value;
    // A negative value means that the boss has lost a whole bar. The next one was full before.
    this.showDamage(totalDamage, lost < 0 ? 1 - value : lost);
  }

  private showDamage(totalDamage: number, trail: number) {
    const lostBars = this.barHp > 0 ? Math.floor(totalDamage / this.barHp) : 0;
    this.countNode.active = lostBars > 0;
    this.countLabel.text = Util.formatNumber(lostBars);
    this.bar.color = lostBars > 0 ? NEXT_BARS_COLOR : FIRST_BAR_COLOR;
    this.health.set(this.getBarValue(totalDamage), trail);
  }

  private getBarValue(total: number) {
    return this.barHp > 0 ? 1 - (total % this.barHp) / this.barHp : 0;
  }
}
