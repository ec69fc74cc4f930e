import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { scheduler } from "#engine/scheduler";
import { tween, tweens } from "#engine/tween";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";
import { openWindow } from "#scripts/global/windows/open_window";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import type { ResponseFields } from "#scripts/protocol/message_fields";
import { messageManager } from "#scripts/protocol/message_manager";
import { runExclusively } from "#scripts/protocol/run_exclusively";
import Forge from "./gamedata_artifact_forge";

/** Seconds for which a blow of the hammer shrinks the anvil. Restoring its size takes as long. */
const HALF_BLOW_SECONDS = 0.12;
const BLOW_COUNT = 3;
const DRAW_TYPES = [Forge.norId, Forge.senId];

/** Both kinds of draws at the forge, and the extra draw that players earn by drawing often. */
@component("artifact_summon_view")
export class ArtifactSummonView extends BaseView {
  @ncg("anvil") anvil: Node;
  @ncg({ list: "sheet.held[1-2].icon:spr", type: "Sprite" }) icons: Sprite[];
  @ncg({ list: "sheet.held[1-2].count:lab", type: "Label" }) ownedLabels: Label[];
  @ncg({ list: "sheet.draw[1-2].face.cost.costIcon:spr", type: "Sprite" }) costIcons: Sprite[];
  @ncg({ list: "sheet.draw[1-2].face.cost.cost:lab", type: "Label" }) costLabels: Label[];
  @ncg("sheet.free:lab") freeDrawLabel: Label;
  @ncg("sheet.guarantee.left:lab") remainingLabel: Label;
  @ncg("sheet.guarantee.text:lab") guaranteeLabel: Label;
  @ncg({ path: "sheet.extra", type: "ProgressBar" }) extraBar: ProgressBar;
  @ncg("sheet.extra.text:lab") extraLabel: Label;
  @ncg({ path: "sheet.btn_extra", type: "Button" }) extraButton: Button;
  private window: { block: Node } | undefined = undefined;

  initParentView(window: { block: Node }) {
    this.window = window;
  }

  override onLoad() {
    super.onLoad();
    messageManager.listen(ClientProtocols.ArtifactDraw, this.onDrawn, this);
    messageManager.listen(ClientProtocols.ArtifactExtraReward, this.onDrawn, this);
    Notifier.listen(GameEventType.ARTIFACT_DRAW_CNT, this.refresh, this);
    Notifier.listen(GameEventType.GAME_DATA_USER, this.refresh, this);
  }

  override onEnable() {
    super.onEnable();
    this.schedule(this.showFreeDraw, 1);
  }

  override onDisable() {
    super.onDisable();
    this.unscheduleAll();
    // Stop the anvil's animation, because the player may leave the page before it ends.
    tweens.stopTarget(this.anvil);
    this.anvil.scale = 1;
    if (this.window) this.window.block.active = false;
  }

  refresh() {
    DRAW_TYPES.forEach((type, index) => {
      const ticket = Forge.getDrawCost(type);
      for (const icon of [this.icons[index], this.costIcons[index]])
        GF.setTexture(icon, GF.getLocalItemPath(ticket));
      this.ownedLabels[index].text = Util.formatNumber(GameDataPlayer.getItemCount(ticket));
    });
    const drawn = Forge.getDrawInfo(Forge.senId)?.Count ?? 0;
    const remaining = Math.max(0, Forge.getSenMinimum() - drawn);
    this.remainingLabel.text = remaining;
    this.guaranteeLabel.text = remaining > 0 ? "i18n_31160012" : "i18n_487";
    const count = Forge.getArtifactExtra().Count;
    const needed = Forge.getNorMinimum();
    this.extraBar.progress = Math.min(1, count / needed);
    this.extraLabel.text = `${count}/${needed}`;
    this.extraButton.interactable = count >= needed;
    this.showFreeDraw();
  }

  /**
   * Uses a free draw or a single ticket right away. With more tickets, the player chooses how many to use.
   * Without any, shows where to get them.
   */
  @ccg(DRAW_TYPES.map((type) => ({ node: `sheet.draw${type}`, customEventData: type })))
  onClickDraw(_touch: unknown, type: number) {
    const ticket = Forge.getDrawCost(type);
    const ownedCount = GameDataPlayer.getItemCount(ticket);
    if (type === Forge.norId && this.secondsToFreeDraw <= 0)
      return runExclusively(Forge, () => Forge.drawArtifact(type));
    if (ownedCount <= 0) return GF.showObtainWay(ticket);
    if (ownedCount === 1) return runExclusively(Forge, () => Forge.drawArtifact(type));
    openWindow("artifact_draw_tips_window", {
      drawType: type,
      use: (count: number) => runExclusively(Forge, () => Forge.drawArtifact(type, count)),
    });
  }

  @ccg("sheet.btn_extra")
  onClickExtra() {
    void runExclusively(Forge, () => Forge.getExtraReward());
  }

  @ccg("btn_help")
  onClickHelp() {
    openWindow("com_text_window", { title: "i18n_281", content: "i18n_31160010" });
  }

  private onDrawn({ Code, Rewards }: ResponseFields<typeof ClientProtocols.ArtifactDraw>) {
    if (Code || !Rewards) return;
    const showRewards = () => openWindow("reward_show_window", { rewards: Rewards });
    // Skip the anvil's animation if the player has switched to another page.
    if (!this.node.activeInHierarchy) return void showRewards();
    const { block } = this.window ?? {};
    if (block) block.active = true;
    tweens.stopTarget(this.anvil);
    const blows = tween(this.anvil);
    for (let blow = 0; blow < BLOW_COUNT; blow++)
      blows.to(HALF_BLOW_SECONDS, { scale: 0.9 }).to(HALF_BLOW_SECONDS, { scale: 1 });
    blows.start();
    // Show the result even if the player leaves the page in the meantime.
    const reveal = () => {
      if (block?.isValid) block.active = false;
      showRewards();
    };
    scheduler.once(blows, reveal, 2 * HALF_BLOW_SECONDS * BLOW_COUNT);
  }

  private get secondsToFreeDraw() {
    return (Forge.getDrawInfo(Forge.norId)?.NextFreeTime ?? 0) - ServerTime.getServerTime();
  }

  private showFreeDraw() {
    const { secondsToFreeDraw } = this;
    this.freeDrawLabel.text =
      secondsToFreeDraw > 0 ? `i18n_830(${TimeUtils.getFormatTime(secondsToFreeDraw)})` : "i18n_10426";
    this.costLabels[0].text = secondsToFreeDraw > 0 ? "x1" : "i18n_325";
  }
}
