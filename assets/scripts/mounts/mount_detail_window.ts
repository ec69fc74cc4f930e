import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { DungeonEntrance } from "#scripts/commons/dungeons/dungeon_entrance";
import { showItems } from "#scripts/commons/goods/show_items";
import { registerGuideTargets } from "#scripts/commons/guide/register_guide_targets";
import { GameDataLineup } from "#scripts/commons/heroes/gamedata_lineup";
import { ClaimState } from "#scripts/global/items/reward_base";
import { openWindow } from "#scripts/global/windows/open_window";
import { AppConst } from "#scripts/protocol/app_const";
import { GameDataMount, TrialStep } from "./gamedata_mount";

const TILE_SCALE = 0.7;

/** Window that starts the mount trial. Its levels give more rewards the first time. */
@component("mount_detail_window")
export class MountDetailWindow extends DungeonEntrance {
  static readonly resPath = "prefab/hall/mount/mount_detail_window";

  protected override canStackTips = true;

  @ncg("windowNode.c_content.type_layout.icon") everyWinRewards: Node;
  @ncg("windowNode.c_content.type_layout-001.icon") firstWinRewards: Node;

  override onLoad() {
    super.onLoad();
    registerGuideTargets(this, { mount_detail: () => this.enterButton });
  }

  @ccg("windowNode.c_content.troop")
  onClickTroop() {
    openWindow("select_heroes_window2", {
      aidCount: 3,
      fightType: AppConst.MountType,
      topbg: "images/hall/lineup/mount_lineup_bg",
    });
  }

  protected override showReward(level: number) {
    const isNew = level > GameDataMount.getDungeonMountMaxLevel();
    for (const [parent, isFirst, state] of [
      [this.everyWinRewards, false, ClaimState.Normal],
      [this.firstWinRewards, true, isNew ? ClaimState.Normal : ClaimState.Received],
    ] as const) {
      showItems(parent, GameDataMount.getRewardByLevel(level, isFirst), { state, scale: TILE_SCALE });
    }
  }

  protected override async enterWar() {
    const { id, selectedLv, config } = this;
    if (GameDataLineup.getLineByType(id).length === 0) return this.onClickTroop();
    config.saveSelectedLvById(id, selectedLv);
    config.selectedLv = selectedLv;
    const hasStarted = await GameDataMount.requestFightRecord(selectedLv, (step) => {
      if (step === TrialStep.Requested) this.setEntryEnabled(false);
      if (step === TrialStep.Started) this.close();
    });
    if (!hasStarted) this.enableEntry();
  }
}
