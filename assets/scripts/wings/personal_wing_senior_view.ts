import { component } from "#engine/component";
import { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { Skeleton } from "#engine/widgets/skeleton";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { fitFigure } from "#scripts/commons/heroes/gloop_figure";
import { FigurePages } from "#scripts/commons/stars/figure_pages";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { openWindow } from "#scripts/global/windows/open_window";
import { GameDataWing } from "./gamedata_wing";
import { PersonalWingSeniorSkillView } from "./personal_wing_senior_skill_view";

const FIGURE_SCALE = 1.12;
/** Y position of the pedestal, relative to the center of the area that shows the wings. */
const PEDESTAL_Y = -116;
/** Space for a gloop, from the pedestal up to the stars. */
const MAX_GLOOP_SIZE = { width: 400, height: 226 / FIGURE_SCALE };
/** Height of the wings above the gloop's feet. */
const WINGS_HEIGHT = 70;

/** Senior wings, one at a time. */
@component("personal_wing_senior_view")
export class PersonalWingSeniorView extends BaseView {
  static readonly resPath = "prefab/hall/wing/senior/personal_wing_senior_view";
  private static seniorViewCmp: PersonalWingSeniorView | undefined = undefined;

  /** ID of the wing that the page shows, for the cells of its list. */
  static get SeniorGroupId() {
    return PersonalWingSeniorView.seniorViewCmp?.seniorGroupId ?? 0;
  }

  @ncg({ path: "common_table_view", type: "common_table_view" }) list: CommonTableView;
  @ncg({ path: "wingView", comp: FigurePages, type: FigurePages }) wings: FigurePages;
  @ncg("wingView.wing_name:lab") nameLabel: Label;
  @ncg("wingView.stars") stars: Node;
  @ncg("wingView.locked") locked: Node;
  @ncg("wingView.worn") worn: Node;
  @ncg({ path: "wingView.worn.quality", type: "Sprite" }) wornQuality: Sprite;
  @ncg({ path: "wingView.worn.icon", type: "Sprite" }) wornIcon: Sprite;
  @ncg("wingView.worn.add") addIcon: Node;
  @ncg("wingView.worn.state:lab") wornLabel: Label;
  @ncg({ path: "skill_view", comp: PersonalWingSeniorSkillView, type: PersonalWingSeniorSkillView })
  skillVewComp: PersonalWingSeniorSkillView;
  seniorGroupId = 0;
  private _list: readonly number[] = [];

  override onLoad() {
    super.onLoad();
    PersonalWingSeniorView.seniorViewCmp = this;
    Notifier.listen(GameEventType.WING_SENIOR_CHANGE, this.onSeniorChange, this);
    Notifier.listen(GameEventType.WING_SENNIOR_DATA_UPDATE, this.updateView, this);
  }

  /** Sorts the wings only once, so that none moves away while the player is tapping it. */
  override start() {
    super.start();
    this._list = GameDataWing.getWingSeniorSortList();
    this.wings.fill({
      scale: FIGURE_SCALE,
      y: PEDESTAL_Y + WINGS_HEIGHT * FIGURE_SCALE,
      entries: this._list,
      draw: drawWingsOnGloop,
      onTurned: (group) => this.showWing(group),
    });
    if (this._list.length > 0) selectWing(this._list[0]);
    this.list.clearCellList();
    this.list.createCellListByData(this._list);
  }

  private onSeniorChange({ seniorGroupId }: { seniorGroupId: number }) {
    if (seniorGroupId !== this.seniorGroupId) this.showWing(seniorGroupId);
  }

  private showWing(group: number) {
    this.seniorGroupId = group;
    this.updateView();
  }

  private updateView() {
    const { seniorGroupId: group } = this;
    if (!group) return;
    const star = GameDataWing.getSeniorWingLevel(group);
    this.wings.show(group);
    this.nameLabel.text = GameDataWing.getWingName(group);
    for (const [index, starNode] of this.stars.children.entries()) starNode.active = index < star;
    this.locked.active = star === 0;
    this.worn.active = star > 0;
    this.showSourceWing(GameDataWing.getWingBySeniorGroupId(group));
    this.skillVewComp.initData(group);
  }

  /** Shows the wing to which this senior wing is attached, or a plus if there is none. */
  private showSourceWing(wing: number | undefined) {
    for (const { node } of [this.wornQuality, this.wornIcon]) node.active = wing !== undefined;
    this.addIcon.active = wing === undefined;
    this.wornLabel.text = wing ? "i18n_15711" : "i18n_15712";
    if (!wing) return;
    GF.setTexture(this.wornQuality, GameDataWing.getItemQualityPath(wing));
    GF.setTexture(this.wornIcon, GameDataWing.getItemIconPath(wing));
  }

  @ccg([
    { node: "wingView.btn_prev", customEventData: -1 },
    { node: "wingView.btn_next", customEventData: 1 },
  ])
  onClickTurn(_event: unknown, step: number) {
    const neighbor = this.wings.getNeighbor(step);
    if (neighbor) selectWing(neighbor);
  }

  @ccg("wingView.worn")
  onBtnSeniorWing() {
    openWindow("personal_wing_senior_preview_window", { seniorGroupId: this.seniorGroupId });
  }
}

/** Shows the wings on the first gloop of the line-up. */
function drawWingsOnGloop(wings: Node, group: number) {
  const getSkeleton = (node: Node) => node.getComponent(Skeleton) ?? node.addComponent(Skeleton);
  GameDataWing.setSeniorWingSpineByGroupId(getSkeleton(wings), group);
  const leader = GameDataRole.getBattleRole()?.ID;
  if (!leader) return;
  const gloop = wings.getChildByName("gloop") ?? wings.addChild(new Node("gloop"));
  gloop.y = -WINGS_HEIGHT;
  fitFigure(getSkeleton(gloop), GameDataRole.getSelfViewRoleId(leader), MAX_GLOOP_SIZE, 1);
}

const selectWing = (seniorGroupId: number) =>
  Notifier.trigger(GameEventType.WING_SENIOR_CHANGE, { seniorGroupId });
