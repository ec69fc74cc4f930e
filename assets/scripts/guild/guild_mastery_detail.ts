import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { RichText } from "#engine/widgets/rich_text";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GEM_ID } from "#scripts/global/definitions/currencies";
import { GlobalCfgId } from "#scripts/global/definitions/game_enums";
import { GF } from "#scripts/global/definitions/global_functions";
import { GuildMasteryPointState, gamedata_guild_mastery as science } from "./gamedata_guild_mastery";
import { GuildMasteryPoint } from "./guild_mastery_point";

/** The selected node of Guild Tech: its effects, and the costs of its next stage and of a reset. */
@component("guild_mastery_detail")
export class GuildMasteryDetail extends BaseComponent {
  @ncg({ path: "mastery_point", comp: GuildMasteryPoint, type: GuildMasteryPoint }) point: GuildMasteryPoint;
  @ncg("one_attr") oneEffect: Node;
  @ncg({ path: "one_attr.attr.lbl", type: "Label" }) effectLabel: Label;
  @ncg("two_attr") twoEffects: Node;
  @ncg({ list: "two_attr.attr[1-2].lbl", type: "RichText" }) effects: RichText[];
  @ncg("btns.reset") resetButton: Node;
  @ncg({ path: "btns.reset.cost.icon", type: "Sprite" }) resetIcon: Sprite;
  @ncg({ path: "btns.reset.cost.num", type: "Label" }) resetCostLabel: Label;
  @ncg({ path: "btns.reset.cost.num_red", type: "Label" }) redResetCostLabel: Label;
  @ncg("btns.strengthen") strengthenButton: Node;
  @ncg({ path: "btns.strengthen.cost.icon", type: "Sprite" }) costIcon: Sprite;
  @ncg({ path: "btns.strengthen.cost.num", type: "Label" }) cost: Label;
  @ncg({ path: "btns.strengthen.cost.num_red", type: "Label" }) redCostLabel: Label;
  /** Whether the player can pay for a reset. */
  canReset = false;

  show(id: number) {
    this.initParse();
    const { table } = science;
    const row = table.getOne(id);
    if (!row) return;
    const state = science.getMasteryPointState(id);
    const stage = science.getMasteryPointStage(id);
    const isOpen = science.isUnlockedOrResearching(id);
    this.point.init(id, false);
    this.updateResetCost();
    this.oneEffect.active = !isOpen;
    this.twoEffects.active = this.strengthenButton.active = isOpen;
    if (isOpen) this.showNextStage(id, stage);
    else this.effectLabel.text = table.getDesc(id, state === GuildMasteryPointState.Complete ? stage : 1);
  }

  private showNextStage(id: number, stage: number) {
    const { Type = 0, Costs = 0 } = science.table.getOne(id) ?? {};
    const [current, next] = this.effects;
    current.text = science.table.getColoredDesc(id, stage, false);
    next.text = science.table.getColoredDesc(id, stage + 1, true);
    GF.setTexture(this.costIcon, science.getStrengthenItemPath(Type));
    const isEnough = science.getStrengthenItemCount(Type) >= Costs;
    showPrice([this.cost, this.redCostLabel], Costs, isEnough);
    GF.setNodeGray(this.strengthenButton, !isEnough);
  }

  updateResetCost() {
    const price = ConfigLoad.GlobalConfigData.getInt(GlobalCfgId.GUILD_TECHNO_COST);
    this.canReset = GameDataPlayer.getItemCount(GEM_ID) >= price;
    GF.setTexture(this.resetIcon, GF.getLocalItemPath(GEM_ID));
    showPrice([this.resetCostLabel, this.redResetCostLabel], price, this.canReset);
    GF.setNodeGray(this.resetButton, !this.canReset);
  }
}

/** Shows the price in red if the player can't pay it. */
function showPrice([plain, red]: readonly [Label, Label], price: number, isEnough: boolean) {
  for (const label of [plain, red]) label.text = `${price}`;
  plain.node.active = isEnough;
  red.node.active = !isEnough;
}
