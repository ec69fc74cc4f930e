import { GameEntity } from "#scripts/entity/game_entity";
import { encodeImage } from "#scripts/entity/image_codec";
import { fightingPower } from "#scripts/game_data/rules/fighting_power";
import type { Handlers } from "./handler";
import { tables } from "./tables";

export const handlers: Handlers = {
  /** A home without a liege, without guests and without a harvest. */
  DomainQueryMain({ record }) {
    const self = new GameEntity.GameDomainMember();
    self.PlayerUid = record.PlayerUid;
    self.Name = record.StringPropMgr.nick;
    self.ImageUrl = record.StringPropMgr.image_url;
    self.GloopImage = record.StringPropMgr.gloop_image;
    self.Progress = record.MaxProgress;
    self.Fp = fightingPower(record);
    self.CreateTime = record.timeManger.CreateTime;
    return {
      Ph: tables.LandMeatConfigData.getField(1, "energyLimit"),
      Self: encodeImage(self.MsgWriteAll()),
      Master: encodeImage({}),
      BBQ: encodeImage({}),
      Assist: 0,
    };
  },

  /** Nothing new. */
  DomainCheckUpdate: () => ({ Data: 0 }),
};
