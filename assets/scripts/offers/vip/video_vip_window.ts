import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import { BACKDROP_OPACITY } from "#kit/palette";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { PopUp } from "#scripts/global/windows/pop_up";
import { getBonusPercentage } from "../bonus_percentage";

/** The permanent bonuses for the number of ads that the player has watched. */
@component("video_vip_window")
export class VideoVipWindow extends PopUp {
  static readonly resPath = "prefab/hall/shop/vip/video_vip_window";

  override mask = BACKDROP_OPACITY;

  @ncg("window.level:lab") level: Label;
  @ncg("window.attack.value:lab") attack: Label;
  @ncg("window.life.value:lab") life: Label;
  @ncg({ path: "window.progress", type: "ProgressBar" }) progress: ProgressBar;
  @ncg("window.progress.count:lab") count: Label;

  override onShow() {
    const { Level, Count } = GameDataPlayer.getGamePlayer().BlessMgr.Vip;
    const row = ConfigLoad.VIPConfigData.getOne(Level);
    this.level.text = `Lv. ${Level}`;
    this.attack.text = `+${getBonusPercentage(row?.Attribute1) || "0%"}`;
    this.life.text = `+${getBonusPercentage(row?.Attribute2) || "0%"}`;
    const needed = row?.Count ?? 0;
    this.progress.progress = needed > 0 ? Math.min(Count / needed, 1) : 1;
    this.count.text = `${Count}/${needed}`;
  }
}
