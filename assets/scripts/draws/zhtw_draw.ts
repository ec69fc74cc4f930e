import { bus } from "#scripts/client_core/modules/business";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GEM_ID } from "#scripts/global/definitions/currencies";

/** Item IDs of the tickets. Each pool has its own. */
export const zhtw_DrawConst = {
  item_Equip: 11024102,
  item_Skill: 11024103,
  item_Partner: 11024101,

  getIdByType(drawType: string) {
    const { item_Equip, item_Skill, item_Partner } = zhtw_DrawConst;
    return { "1": item_Equip, "2": item_Skill, "3": item_Partner }[drawType] ?? GEM_ID;
  },

  getCountByType(drawType: string) {
    return GameDataPlayer.getItemCount(zhtw_DrawConst.getIdByType(drawType));
  },
};

/** State that the summon page shares with its buttons. */
export const DollarCoinSpin = {
  /** The tab that the page opens next time. */
  jumpIndex: 0,
  /** False while a result is about to be shown. */
  drawSwitch: true,
};

bus.setModule("Zhtw_Draw", DollarCoinSpin);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    Zhtw_Draw: typeof DollarCoinSpin;
  }
}
