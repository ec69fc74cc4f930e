import "#scripts/client_core/main";
import { join } from "node:path";
import { expect, it } from "vitest";
import type { Node } from "#engine/node";
import { Button } from "#engine/widgets/button";
import { continueSavedGame } from "./late_game";
import { type Effect, isIgnored, Screens } from "./screens";

/** Buttons that rightly do nothing in the saved game, and windows that rightly don't open. */
const exceptions: Record<string, string> = {
  "bingo_select_reward_window.windowNode.sure_btn": "there is no choice to confirm",
  "com_exchange_window.window.max:but": "the maximum is already entered",
  "daily_handbook_window.window.content.hall_handbook_view.content.handbook_equip.common_table_view.view.content.handbook_cell.btn_enhance":
    "no enhancement is ready",
  "daily_handbook_window.window.content.hall_handbook_view.content.handbook_partner.common_table_view.view.content.handbook_cell.btn_enhance":
    "no enhancement is ready",
  "daily_handbook_window.window.content.hall_handbook_view.content.handbook_skill.common_table_view.view.content.handbook_cell.btn_enhance":
    "no enhancement is ready",
  "daily_handbook_window.window.content.hall_handbook_view.content.handbook_wing.common_table_view.view.content.handbook_wing_cell.btn_enhance":
    "no enhancement is ready",
  "dideza_multi_gift_window.window.rewards.reward_item.btn": "has no details here",
  "draw_role_legend_selecte_window.window.confirm:but": "nothing is selected",
  "friends_window.window.search.find": "no name is entered",
  guild_gvg_details_window: "there is no guild war",
  guild_setting_window: "the player doesn't lead the guild",
  gvg_pop_window: "there is no guild war",
  gvg_window: "there is no guild war",
  "linkage86_window.bg.content.linkage86_tab1_window.share.gift.box": "the gift is taken",
  "linkage86_window.bg.content.linkage86_tab4_window.bg.box": "the gift is taken",
  "linkage_card_key_convert_window.windowNode.confirm": "no code is entered",
  loading_window: "nothing is loading",
  "mining_rank_role_window.podium.place": "shows the chosen gloop",
  "mining_rank_view.top.content.rank_item0.role": "another player's gloop",
  "mining_rank_view.top.content.rank_item1.role": "another player's gloop",
  "mining_rank_view.top.content.rank_item2.role": "another player's gloop",
  "personal_mount_window.windowNode.contentView.personal_mount_senior_view.upgrade.mount_item.btn":
    "shows the cost",
  "personal_wing_new_window.windowNode.contentView.personal_wing_senior_view.common_table_view.view.content.personal_wing_senior_cell.btn":
    "the only wing, already selected",
  "progress_champion_role_window.podium.place": "shows the chosen gloop",
  "rank_list_window.window.bottom_bg.location": "the own place is already visible",
  "run_championship_rank_role_window.podium.place": "shows the chosen gloop",
  "server_main_window.window.servers.list.view.content.server_item": "the current server",
  "set_up_window.windowNode.error": "no error has happened",
  "set_up_window.windowNode.top_content.head.common_head.click": "the player's own picture",
  "social_personal_v2_window.windowNode.center.top.equip.mount.mount_item.mount_item.btn": "shows the mount",
  "territory_bbq_occupy_window.occupy_view.terriory_occupier_info.btn_det": "the player's own troop",
  "ttsidebar_window.window.go": "only works in another app",
  "wing_detail_window.windowNode.wing_item.btn": "shows the wing",
};

const rewards = [{ item: 11011001, count: 1 }];
/** Parameters of windows that no tap opens here, mostly because the server refuses the request before them. */
const parameters: Record<string, unknown> = {
  blessing_ad_window: { funId: 1, id: 1 },
  com_exchange_window: 17,
  dig_treasure_reward_window: { rewards, level: 1 },
  draw_ad_window: { drawCnt: 1, drawType: 1, drawStringType: "equip", drawMode: 1 },
  draw_reward_window: { rewards },
  draw_role_main_window: {},
  guild_change_tip_window: 1,
  idle_extra_reward_window: rewards,
  item_skin_mount_wing_window: { itemId: 11061037 },
  lucky_card_all_rewards_window: 1,
  personal_contract_auto_setting_window: { pIdx: 0 },
  personal_mount_senior_pop_window: { mountId: 11180101 },
  personal_role_activate_window: { gloopId: 19010001 },
  personal_wing_senior_pop_window: { seniorGroupId: 1 },
  personal_wing_window: { gloopId: 19010001, groupId: 11150001 },
  remains_show_reward: 0,
  research_complete_window: { techCircleId: 1 },
  reward_show_window: { rewards },
  role_receive_window: { rewards: [{ item: 11061037, isNew: true }] },
  run_championship_newrecord_window: { score: 5, isNew: true },
  run_championship_rank_role_window: { pageType: 2 },
  server_confirm_window: { title: "i18n_346", content: "i18n_347" },
  seven_days_login_window: {},
  seven_sign_in_window: {},
  task_daily_ad_window: { taskId: 1 },
  territory_farm_seed_bag_window: { seedType: 1 },
  territory_farm_success_window: { Rewards: rewards },
  treasury_all_reward_window: 1,
  treasury_show_reward_window: { rewards },
  vip_level_up_window: { nowLevel: 1, newLevel: 2 },
  wing_reward_show_window: { rewards },
  wing_skill_help_window: { groupId: 1 },
  worldboss_detail_window: { showFightResult: true },
  zhtw_draw_reward_window: { rewards },
};

/** Number of equal buttons in a list that are tapped until one has an effect. The first may be selected. */
const MAX_EQUAL_BUTTONS = 3;

/** Returns the visible buttons by path and number. Equal buttons in a list have the same path. */
function findButtons(node: Node, path = "", buttons = new Map<string, Node>()) {
  if (isIgnored(node)) return buttons;
  if (node.getComponent(Button)?.enabled) {
    let number = 1;
    while (buttons.has(`${path}#${number}`)) number++;
    if (number <= MAX_EQUAL_BUTTONS) buttons.set(`${path}#${number}`, node);
  }
  for (const child of node.children) findButtons(child, `${path}.${child.name}`, buttons);
  return buttons;
}

it("each button has an effect", { timeout: 200_000 }, async () => {
  const { game } = await continueSavedGame(join(import.meta.dirname, "day45"), { hour: 11 });
  const screens = new Screens(game, parameters);
  const faults: string[] = [];

  async function tapAll(name: string) {
    const working = new Set<string>();
    const idle = new Set<string>();
    // Each tap that changes the screen leads to a part of it, which may have other buttons.
    const routes: string[][] = [[]];
    for (const route of routes) {
      const open = () =>
        screens.open(
          name,
          route.map((key) => (screen) => findButtons(screen).get(key)),
        );
      const tapped = new Set<string>();
      let node = await open();
      // What happens without a tap, such as a countdown.
      let usual: Set<Effect> | undefined;
      if (!node && route.length === 0) faults.push(name);
      while (node) {
        const isLeft = (key: string) => !tapped.has(key) && !working.has(key.split("#")[0]);
        const [key, button] = [...findButtons(node)].find(([key]) => isLeft(key)) ?? [];
        if (!key || !button) break;
        tapped.add(key);
        usual ??= await screens.watch(name, 1);
        const path = key.split("#")[0];
        let isReached = false;
        button.on("click", () => {
          isReached = true;
        });
        const all = await screens.watchTap(name, button);
        const effects = [...all].filter((effect) => !usual?.has(effect));
        const hasEffect = /close[^.]*$/.test(path) ? effects.includes("closes") : effects.length > 0;
        if (isReached) (hasEffect ? working : idle).add(path);
        for (const error of game.takeExceptions()) faults.push(`${name}${path}: ${error}`);
        await screens.uncover(name);
        const hasChanged = effects.some((effect) => typeof effect !== "string");
        const isOpen = screens.getNode(name) === node;
        if (isReached && hasChanged && isOpen && name !== "hall") routes.push([...route, key]);
        if (isOpen && !hasChanged) continue;
        node = await open();
        usual = undefined;
      }
    }
    for (const path of idle) if (!working.has(path)) faults.push(`${name}${path}`);
  }

  for (const name of screens.names) await tapAll(name);
  const unexpectedFaults = faults.filter((fault) => !exceptions[fault]);
  expect(unexpectedFaults, "buttons without an effect, and windows that don't open").toEqual([]);
});
