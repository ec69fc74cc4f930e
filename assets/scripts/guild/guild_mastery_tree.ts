import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import type { MasteryModel } from "#scripts/commons/talents/mastery_model";
import { PersonalMasteryTree } from "#scripts/commons/talents/personal_mastery_tree";
import { gamedata_guild_mastery } from "./gamedata_guild_mastery";

/** A tree of Guild Tech, growing upwards from its root. */
@component("guild_mastery_tree")
export class GuildMasteryTree extends PersonalMasteryTree {
  @ncg("view.content.mastery_points") declare nodeLayer: Node;
  @ncg("view.content.mastery_points_icon") declare iconLayer: Node;
  @ncg("view.content.mastery_points_label") declare labelLayer: Node;
  protected override readonly model: MasteryModel = gamedata_guild_mastery;
  protected override readonly pointName = "guild_mastery_point";
}
