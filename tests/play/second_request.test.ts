import "#scripts/client_core/main";
import { beforeAll, beforeEach, expect, it } from "vitest";
import { ShopData } from "#scripts/commons/shop/shop_data";
import { GameDataEquip } from "#scripts/gear/gamedata_equip";
import { Const } from "#scripts/global/definitions/const2";
import type { MailWindow } from "#scripts/mail/mail_window";
import type { MiningRankRoleWindow } from "#scripts/mine/mining_rank_role_window";
import { GameDataMount } from "#scripts/mounts/gamedata_mount";
import { GameDataWelfares } from "#scripts/offers/welfare/gamedata_welfares";
import { AppConst } from "#scripts/protocol/app_const";
import { payWithCoins } from "#scripts/shop/token_payment";
import { TerritoryManager } from "#scripts/territory/gamedata_territory";
import type { TerritoryLineupWindow } from "#scripts/territory/territory_lineup_window";
import { addGloop, give } from "#server/game/bag";
import { TOKEN_COIN_ID } from "#server/game/items";
import { sendMail } from "#server/game/mail";
import { type OpenGame, openGame } from "../support/open_game";
import { type Play, playUnlockedGame, resetGame } from "../support/real_services";
import { findNodeAt } from "../support/screen_contents";

const DEFENDER_IDS = [19010002, 19010003];
const WEAPON_IDS = [11031001, 11031002];
/** A mount whose skill is of type 1. */
const WHALE_ID = 11180202;
const GIFTS = ["H5_P20551_Gift01_6", "H5_P20551_Gift02_12"];
/** A mail without a reward. */
const NEWS_MAIL = 14;

let game: OpenGame;
let play: Play;

beforeAll(async () => {
  game = await openGame();
  play = await playUnlockedGame(game);
  const { record } = play.player;
  for (const id of DEFENDER_IDS) addGloop(record, id);
  give(
    record,
    WEAPON_IDS.map((itemId) => ({ itemId, count: 20 })),
  );
  give(record, [{ itemId: WHALE_ID, count: 1 }]);
  Object.assign(record.MountMgr.MountSkins.get(WHALE_ID) ?? {}, { Level: 1 });
  record.accumulateMgr.payDays = 2;
  for (const mail of record.MailMgr.Mails.values()) Object.assign(mail, { IsSee: 1, GetState: 1 });
  sendMail(play.player, NEWS_MAIL);
  await play.setItemCount(TOKEN_COIN_ID, 1000);
  await game.play(3);
}, 60_000);

beforeEach(() => resetGame(game));

/** A title, the taps before the first response, the outcome to check, and its expected value. */
type QuickTaps = [what: string, taps: () => Promise<unknown>, outcome: () => unknown, meant: unknown];

it.each<QuickTaps>([
  [
    "other defenders",
    async () => {
      const window = await game.openWindow<TerritoryLineupWindow>("territory_lineup_window");
      for (const id of DEFENDER_IDS) {
        TerritoryManager.selectList = [id];
        await game.tapAndWait(findNodeAt(window, "bottom_bg.btn_fight"));
      }
    },
    () => play.player.record.LineupMgr.get(AppConst.DomainFight)?.GloopIds.values(),
    DEFENDER_IDS.slice(1),
  ],
  [
    "another gloop for the podium",
    async () => {
      const window = await game.openWindow<MiningRankRoleWindow>("mining_rank_role_window");
      await game.waitUntil(() => window.list.itemInitCompleted);
      for (const gloop of window.list.getVisibleCellList()[0].node.children.slice(1)) {
        await game.tapAndWait(gloop);
        void window.onClickSave();
      }
    },
    () => play.player.record.MineChampionMgr.BlopId,
    DEFENDER_IDS[1],
  ],
  [
    "another product for coins",
    async () => {
      for (const id of GIFTS) void payWithCoins(id, () => {});
    },
    () => GIFTS.map((id) => ShopData.getProductBuyCount(id)),
    [1, 1],
  ],
  [
    "levels for another weapon",
    async () => {
      for (const id of WEAPON_IDS) void GameDataEquip.upgradeItem(id, Const.EquipType.weapon.type);
    },
    () => WEAPON_IDS.map((id) => Number(play.player.record.EquipManager.Equips.get(id)?.Level) > 1),
    [true, true],
  ],
  [
    "a mount for the slot that was emptied with two taps",
    async () => {
      for (let tap = 0; tap < 2; tap++) void GameDataMount.unEquipMountSkill(1);
      void GameDataMount.equipMountSkill(WHALE_ID);
    },
    () => GameDataMount.getBattleSkillByType(1),
    WHALE_ID,
  ],
  [
    "another gift",
    async () => {
      for (const step of GameDataWelfares.getSteps().slice(0, 2)) void GameDataWelfares.takeStep(step);
    },
    () => play.player.record.accumulateMgr.Stats.keys().length,
    2,
  ],
  [
    "leaving the mailbox after deleting old mails",
    async () => {
      const mailWindow = await game.openWindow<MailWindow>("mail_window");
      mailWindow.onClickDelAll();
      mailWindow.close();
      await game.play(0.5);
    },
    () => play.player.record.MailMgr.Mails.values().some(({ ConfId }) => ConfId === NEWS_MAIL),
    true,
  ],
])("on a slow connection, the second request counts too: %s", async (_what, taps, outcome, meant) => {
  await play.services.delayResponses(taps);
  await game.play(1);
  expect(outcome()).toEqual(meant);
});
