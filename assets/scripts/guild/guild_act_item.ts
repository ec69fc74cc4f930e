import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import type { Skeleton } from "#engine/widgets/skeleton";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { showBadge } from "#scripts/commons/badges/badges";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { openWindow } from "#scripts/global/windows/open_window";
import { GuildManager } from "./gamedata_guild";
import { getRemainingHealth, showBoss } from "./guild_display";

/** Maximum size of the boss's figure, which has to fit below the title and beside the name. */
const MAX_BOSS_SIZE = { width: 140, height: 100 };

/** Card with the guild's current boss. A tap opens the boss's window. */
@component("guild_act_item")
export class GuildActItem extends BaseComponent {
  @ncg({ path: "boss", type: "Skeleton" }) figure: Skeleton;
  @ncg("boss_name:lab") bossNameLabel: Label;
  @ncg("stage:lab") stage: Label;
  @ncg("health:pro") health: ProgressBar;
  @ncg("health:pro.text:lab") percent: Label;
  @ncg("redpoint") redpoint: Node;
  private bossId = 0;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GUILD_INFO_INIT, this.draw, this);
    Notifier.listen(GameEventType.GUILD_INFO_UPDATA, this.draw, this);
    showBadge(this.redpoint, RedDotKey.GuildBoss);
    this.draw();
  }

  private draw() {
    const { CurBossId = 0, CurBossTotalDamage = 0 } =
      GuildManager.gameGuildInfo?.GuildExpeditionBossManager ?? {};
    const row = ConfigLoad.GuildBossConfigData.getOne(CurBossId);
    if (!row) return;
    if (CurBossId !== this.bossId) showBoss(this.figure, CurBossId, MAX_BOSS_SIZE, 0.5);
    this.bossId = CurBossId;
    this.bossNameLabel.text = row.Name;
    this.stage.text = row.ID;
    const { fraction } = getRemainingHealth(CurBossId, CurBossTotalDamage);
    this.health.progress = fraction;
    this.percent.text = `${Math.floor(100 * fraction)}%`;
  }

  @ccg(["", "btn_enter"])
  onClickEnter() {
    openWindow("guild_boss_main_window");
  }
}
