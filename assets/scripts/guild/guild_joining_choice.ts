import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GuildJoinType } from "#scripts/game_data/rules/guild_rules";
import { getConditionText, getJoinConditions, getJoinTypeText } from "./guild_display";

const JOIN_TYPES = [GuildJoinType.Free, GuildJoinType.Approval];

/** Returns the entry that is this many steps away, and wraps around at both ends. */
function getNeighbor<Entry>(entries: readonly Entry[], current: Entry, offset: number) {
  return entries[(entries.indexOf(current) + offset + entries.length) % entries.length];
}

/** Chooses a guild's join policy and join condition. */
@component("guild_joining_choice")
export class GuildJoiningChoice extends BaseComponent {
  @ncg("type:lab") typeLabel: Label;
  @ncg("con:lab") conditionLabel: Label;
  type = GuildJoinType.Free;
  condition = 1;

  show(type: GuildJoinType, condition: number) {
    this.initParse();
    this.type = type;
    this.condition = condition;
    this.typeLabel.text = getJoinTypeText(type);
    this.conditionLabel.text = getConditionText(condition);
  }

  @ccg([
    { node: "join_type_left", customEventData: -1 },
    { node: "join_type_right", customEventData: 1 },
  ])
  onClickType(_touch: unknown, offset: number) {
    this.show(getNeighbor(JOIN_TYPES, this.type, offset), this.condition);
  }

  @ccg([
    { node: "join_con_left", customEventData: -1 },
    { node: "join_con_right", customEventData: 1 },
  ])
  onClickCondition(_touch: unknown, offset: number) {
    const ids = getJoinConditions().map(({ id }) => id);
    this.show(this.type, getNeighbor(ids, this.condition, offset));
  }
}
