import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { ConfigLoad } from "#scripts/game_data/config_load";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { PopUp } from "#scripts/global/windows/pop_up";
import GameDataPvpArena from "./gamedata_pvp_arena";

const arena = GameDataPvpArena.instance;

/** Y position of the number of players who move up, if the number who move down is shown below it. */
const FIRST_LINE_Y = 15;

/** A league, with the number of players who move up to the next league or down to the previous one. */
@component("ArenaLeagueRow")
export class ArenaLeagueRow extends BaseComponent {
  @ncg("selfBg") selfBg: Node;
  @ncg("name:lab") nameLabel: Label;
  @ncg("up:lab") upLabel: Label;
  @ncg("down:lab") downLabel: Label;

  show({ ID, name, upNum, downNum }: TableRow<"ArenaGroupData">, isTop: boolean) {
    this.selfBg.active = ID === arena.currentStage;
    this.nameLabel.text = name;
    this.upLabel.text = isTop ? "i18n_31460016" : `i18n_31460014(${upNum})`;
    // Nobody moves down from the highest league, although its row has a `downNum`.
    const isSafe = isTop || downNum === 0;
    this.downLabel.text = isSafe ? "" : `i18n_31460015(${downNum})`;
    this.upLabel.node.y = isSafe ? 0 : FIRST_LINE_Y;
  }
}

@component("arena_pvp_rule_window")
export class ArenaPvpRuleWindow extends PopUp {
  static readonly resPath = "prefab/hall/arena/arena_pvp_rule_window";

  @ncg({ list: "window.league[1-6]", comp: ArenaLeagueRow, type: ArenaLeagueRow }) leagues: ArenaLeagueRow[];
  @ncg({ list: "window.rules.rule[1-4].text:lab" }) rules: Label[];

  override onShow() {
    const rows = Object.values(ConfigLoad.ArenaGroupData.getAll());
    for (const [i, league] of this.leagues.entries()) league.show(rows[i], i === rows.length - 1);
    const { openTime, freeFightTimes } = arena.settings;
    const texts = [
      "i18n_31460010",
      `i18n_31460011(${freeFightTimes})`,
      `i18n_31460012(${openTime[0]},${arena.endTime})`,
      `i18n_31460013(${arena.endTime})`,
    ];
    for (const [i, label] of this.rules.entries()) label.text = texts[i];
  }
}
