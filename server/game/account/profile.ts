import { clock } from "#engine/clock";
import { GameEntity } from "#scripts/entity/game_entity";
import { visiblePart } from "#scripts/game_data/rules/names";
import { pay } from "../bag";
import type { Handlers } from "../handler";
import { peopleOf } from "../inhabitants/people";
import { GEM } from "../items";
import { safePicture } from "../pictures";
import type { Player } from "../player";
import { Code, oneOf, Refusal, text, whole } from "../refusal";
import { setting } from "../tables";

/** What the client keeps here: whether it shows its VIP level, its language, and from where it was opened. */
const CLIENT_SETTINGS = [3001, 3002, 3003];

/** What clients call the game itself where it writes to players: "i18n_12667" in every language. */
const OF_THE_GAME = /^(system|系[统統]|sistema)$/i;

const LONGEST_GUIDE = 10_000;

/** Signs that end a line, and others that command a screen. */
const COMMANDS = /[\p{Cc}\u2028\u2029]/u;

function rename({ record }: Player, wanted: string) {
  const nick = wanted.trim();
  if (OF_THE_GAME.test(nick.replace(/[^\p{L}\p{N}]/gu, ""))) throw new Refusal(Code.ForbiddenWords);
  const longest = setting(8000014);
  const isLegible = visiblePart(nick) !== "" && !COMMANDS.test(nick);
  if (!isLegible || [...nick].length > longest) throw new Refusal(Code.IllegalParameter);
  const { UgcManager, StringPropMgr } = record;
  const isFree = UgcManager.editNickCnt === 0;
  if (!isFree) pay(record, [{ itemId: GEM, count: setting(10023) }]);
  UgcManager.editNickCnt += 1;
  StringPropMgr.nick = nick;
}

export const handlers: Handlers = {
  SetStringProp(player, { PropList }) {
    if (typeof PropList !== "object" || PropList === null) throw new Refusal(Code.IllegalParameter);
    const { nick, image_url } = PropList as Record<string, unknown>;
    const picture = image_url === undefined ? undefined : safePicture(text(image_url, 500));
    // It may be refused, and then nothing changes.
    if (nick !== undefined) rename(player, text(nick));
    if (picture !== undefined) player.record.StringPropMgr.image_url = picture;
  },

  GetFpInfo({ players }, { TargetUid }) {
    const target = peopleOf(players).find(whole(TargetUid));
    if (!target) throw new Refusal(Code.InvalidPlayer);
    return { Data: target.power };
  },

  VipFlag: () => ({ Mark: 0, Open: 1 }),

  PersistClientSet({ record }, claims) {
    const key = oneOf(CLIENT_SETTINGS, claims.type);
    const item = new GameEntity.PersistItem();
    item.CurrValue = whole(claims.intData ?? 0);
    item.CurrString = text(claims.strData ?? "");
    item.LastChange = clock.now();
    record.PersistDataManager.add(key, item);
    return { intData: item.CurrValue, strData: item.CurrString };
  },

  Synchronization_Guide({ record }, { ID, Data }) {
    // Both are read first: a refused request changes nothing.
    const step = { ID: whole(ID), Data: text(Data, LONGEST_GUIDE) };
    Object.assign(record.GuideMgr, step);
  },
};
