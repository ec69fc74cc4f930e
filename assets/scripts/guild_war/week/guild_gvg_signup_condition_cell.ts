import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import type { WarCondition } from "#scripts/game_data/rules/guild_war_rules";

/** A condition that a guild has to meet for the war. */
@component("guild_gvg_signup_condition_cell")
export class GuildGvgSignupConditionCell extends BaseComponent {
  @ncg({ path: "txt", type: "Label" }) text: Label;
  @ncg("met") metMark: Node;
  @ncg("unmet") unmet: Node;

  setCell({ txt, result }: WarCondition) {
    this.initParse();
    this.text.text = txt;
    this.metMark.active = result;
    this.unmet.active = !result;
  }
}
