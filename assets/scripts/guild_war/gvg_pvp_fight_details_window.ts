import { component } from "#engine/component";
import { ccg } from "#scripts/client_core/binding/node_decorator";
import { ArenaPvpFightDetailsWindow } from "#scripts/commons/fights/arena_pvp_fight_details_window";
import type { FightDetails } from "#scripts/commons/fights/fight_details";
import type { WarFightDetails, WarFightSide } from "./gvg_fight_details";
import { watchFight } from "./gvg_pvp_report_window";

/** Statistics of a fight in the war: the arena's window, with a button to watch the fight. */
@component("gvg_pvp_fight_details_window")
export class GvgPvpFightDetailsWindow extends ArenaPvpFightDetailsWindow {
  static override readonly resPath = "gvg/prefab/report/gvg_pvp_fight_details_window";
  private address = "";

  override onShow(details: WarFightDetails | FightDetails) {
    if (!("scene" in details)) return;
    const { scene, battleURL } = details;
    this.address = battleURL;
    super.onShow({ from: scene, battleURL, 1: toFightSide(details[1]), 2: toFightSide(details[2]) });
  }

  @ccg("window.btn_replay")
  onClickWatch() {
    void watchFight(this.address);
  }
}

function toFightSide({ playerInfo, fightInfo, result, maxVars }: WarFightSide): FightDetails[1] {
  const { PlayerId, Name, head } = playerInfo;
  const [p1Roles, p2Roles] = fightInfo.map((stats) =>
    stats.map(({ roleId, fightVar }) => ({ roleId, values: fightVar })),
  );
  return {
    playerInfo: { ID: PlayerId, NickName: Name, url: head, headframe: "" },
    fightInfo: { p1Roles, p2Roles },
    result,
    p1MaxVars: maxVars[0],
    p2MaxVars: maxVars[1],
  };
}

declare module "#scripts/global/windows/open_window" {
  interface Windows {
    gvg_pvp_fight_details_window: WarFightDetails;
  }
}
