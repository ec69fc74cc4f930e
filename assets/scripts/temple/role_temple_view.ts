import { component } from "#engine/component";
import { type Node, NodeEvent } from "#engine/node";
import { scheduler } from "#engine/scheduler";
import type { Label } from "#engine/widgets/label";
import type { Skeleton } from "#engine/widgets/skeleton";
import type { Sprite } from "#engine/widgets/sprite";
import { AudioHelper } from "#scripts/client_core/assets/audio_helper";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { GALog } from "#scripts/client_core/reports/ga_log";
import { SubPageView } from "#scripts/client_core/screens/subpage_view";
import { getDrawnGloops } from "#scripts/commons/draws/drawn_gloops";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { showFigure } from "#scripts/commons/heroes/gloop_figure";
import { GameDataConst } from "#scripts/game_data/gamedata_const";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { parseRewards, type Rewards } from "#scripts/global/items/reward_entry";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { openWindow } from "#scripts/global/windows/open_window";
import { holdPopups } from "#scripts/global/windows/popup_queue";
import { type Gloop, RoleTemple } from "./role_temple";
import type { RoleTempleProgress } from "./role_temple_progress";
import type { TempleSkill } from "./role_temple_skill";

/** Duration of the light's animation before the gloop is shown, in seconds. */
const LIGHT_SECONDS = 2.7;
/** Screen size for which the background of the temple was drawn. */
const DESIGN_SIZE = { width: 720, height: 1280 };
const SKILL_WIDTH = 130;

/** The temple's page: the gloop that can be awakened, and the fragments that are still needed. */
@component("role_temple_view")
export class RoleTempleView extends SubPageView {
  static readonly resPath = "prefab/hall/role_temple/role_temple_view";

  @ncg({ path: "stage.role:ske", type: "Skeleton" }) figure: Skeleton;
  @ncg("plate.name:lab") nameLabel: Label;
  @ncg("plate.quality:spr") quality: Sprite;
  @ncg({ path: "windowNode.skills", type: "common_table_view" }) skills: CommonTableView;
  @ncg({ path: "windowNode.progress", type: "role_temple_progress" }) progress: RoleTempleProgress;
  @ncg({ path: "windowNode.fragment:but", type: "Node" }) fragmentButton: Node;
  @ncg({ path: "windowNode.summon:but", type: "Node" }) summonButton: Node;
  @ncg({ path: "summon:ske", type: "Skeleton" }) light: Skeleton;
  @ncg("stage") stage: Node;
  private gloop: Gloop | undefined = undefined;
  /** Rewards of summons whose animation hasn't ended, in order. The animation of the first one is playing. */
  private readonly pendingRewards: Rewards[] = [];

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.ROLETEMPLE_INJECT_UPDATE, this.showButtons, this);
    Notifier.listen(GameEventType.ROLETEMPLE_SUMMON, this.onSummoned, this);
    this.node.on(NodeEvent.size, this.coverScreen, this);
    this.coverScreen();
    this.gloop = RoleTemple.getRoleCfgs()[0];
    if (this.gloop) this.showGloop(this.gloop);
  }

  override onEnable() {
    super.onEnable();
    GALog.ga("c_open_view", { name: "role_temple" });
  }

  @ccg("windowNode.fragment:but")
  onClickFragmentBut() {
    if (this.gloop) openWindow("role_temple_fragment_window", { roleCfg: this.gloop });
  }

  @ccg("windowNode.summon:but")
  onClickSummon() {
    if (this.gloop) void RoleTemple.reqSummon(this.gloop.ID);
  }

  @ccg("windowNode.help:but")
  onClickHelp() {
    openWindow("welfares_help_window", { title: "i18n_281", name: "Pantheon" });
  }

  // Drawing the page

  /** Scales the temple with the screen. The gloop keeps its size, and its feet stay in place. */
  private coverScreen() {
    const { stage, light } = this;
    const { width, height } = this.node;
    const scale = Math.max(width / DESIGN_SIZE.width, height / DESIGN_SIZE.height);
    const gloop = this.figure.node;
    gloop.scale *= stage.scale / scale;
    stage.y = gloop.y * (1 - scale);
    for (const node of [stage, light.node]) node.scale = scale;
  }

  private showGloop(gloop: Gloop) {
    const { ID: roleId, roleName, quality } = gloop;
    showFigure(this.figure, roleId);
    this.nameLabel.text = roleName;
    GF.setTexture(this.quality, GameDataConst.RoleQualityPath + quality);
    const skills = [GameDataRole.getSelfSkillData(roleId), ...GameDataRole.getExtraSkillData(roleId)];
    const list = this.skills.node;
    list.width = Math.min(list.width, SKILL_WIDTH * skills.length);
    this.skills.createCellListByData(skills.map((skillData): TempleSkill => ({ roleId, skillData })));
    this.progress.initProgress(gloop, false);
    this.showButtons();
  }

  private showButtons() {
    const isFull = this.gloop !== undefined && RoleTemple.isInjectFull(this.gloop.ID);
    this.summonButton.active = isFull;
    this.fragmentButton.active = !isFull;
  }

  // Summoning

  private onSummoned(rewards: Rewards) {
    if (!this.node.activeInHierarchy || parseRewards(rewards).length === 0) return;
    this.pendingRewards.push(rewards);
    if (this.pendingRewards.length === 1) this.playSummon(rewards);
  }

  private playSummon(rewards: Rewards) {
    // Show the rewards immediately if the animation is missing.
    if (!this.light.data) return this.showSummoned(rewards);
    holdPopups("result", 2 * LIGHT_SECONDS);
    AudioHelper.playEffect("sounds/fight/roll");
    this.light.node.active = true;
    this.light.play("animation");
    // Show the rewards even if the player leaves the page in the meantime.
    scheduler.once(rewards, () => this.showSummoned(rewards), LIGHT_SECONDS);
  }

  private showSummoned(rewards: Rewards) {
    if (this.isAlive) this.light.node.active = false;
    showRewards(rewards);
    this.pendingRewards.shift();
    if (this.pendingRewards.length > 0) this.playSummon(this.pendingRewards[0]);
  }
}

function showRewards(rewards: Rewards) {
  const callback = () => {};
  const entries = parseRewards(rewards).map(({ item, count = 0 }): [number, number] => [Number(item), count]);
  const gloops = getDrawnGloops(entries);
  if (gloops.length === entries.length) openWindow("role_receive_window", { rewards: gloops, callback });
  else openWindow("reward_show_window", { rewards, callback });
}
