import "#scripts/client_core/main";
import { join } from "node:path";
import { expect, it, onTestFinished, vi } from "vitest";
import type { ComponentName } from "#engine/component";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import type { WindowArgs } from "#scripts/global/windows/open_window";
import { continueSavedGame } from "./late_game";
import { type Effect, findButtons, Screens } from "./screens";

/** Buttons that rightly do nothing in the saved game, and windows that rightly don't open. */
const exceptions: Record<string, string> = {
  "artifact_awake_select_window.window.qualities.Toggle1": "only selects a quality",
  "artifact_awake_select_window.window.qualities.Toggle2": "only selects a quality",
  "artifact_awake_select_window.window.qualities.Toggle3": "only selects a quality",
  "artifact_awake_select_window.window.qualities.Toggle4": "only selects a quality",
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
  "social_personal_v2_window.windowNode.center.top.equip.mount.mount_item.mount_item.btn": "shows the mount",
  "territory_neighbor_window.toggleGroup.Toggle1": "the selected tab",
  "ttsidebar_window.window.go": "only works in another app",
  "wing_detail_window.windowNode.wing_item.btn": "shows the wing",
};

const rewards = [{ item: 11011001, count: 1 }];
const draw = { rewards: [{ index: 0, itemId: 11011001, itemNum: 1 }] };
/** Parameters of windows that no tap opens here, mostly because the server refuses the request before them. */
const parameters: { [Name in ComponentName]?: WindowArgs<Name>[0] } = {
  blessing_ad_window: { funId: 151, id: 1 },
  com_exchange_window: 17,
  dig_treasure_reward_window: { rewards, level: 1 },
  draw_ad_window: { drawCnt: 1, drawType: "1", drawStringType: "equip", drawMode: "ad_draw" },
  draw_reward_window: draw,
  draw_role_main_window: {},
  guild_change_tip_window: 1,
  idle_extra_reward_window: { 11011001: 1 },
  item_skin_mount_wing_window: { itemId: 11061037 },
  lucky_card_all_rewards_window: 1,
  personal_contract_auto_setting_window: { pIdx: 0 },
  personal_mount_senior_pop_window: { mountId: 11180101 },
  personal_role_activate_window: { gloopId: 19010001 },
  personal_wing_senior_pop_window: { seniorGroupId: 11230001 },
  personal_wing_window: { gloopId: 19010001, groupId: 11150001 },
  remains_show_reward: 810010001,
  research_complete_window: { techCircleId: 11 },
  reward_show_window: { rewards },
  role_receive_window: { rewards: [{ item: 11061037, isNew: true }] },
  run_championship_newrecord_window: { score: 5, isNew: true },
  run_championship_rank_role_window: { pageType: 2 },
  server_confirm_window: { title: "i18n_346", content: "i18n_347" },
  seven_days_login_window: {},
  seven_sign_in_window: {},
  task_daily_ad_window: { taskId: 51001001 },
  territory_farm_seed_bag_window: { seedType: 1, landPos: 1 },
  territory_farm_success_window: { Rewards: { 11011001: 1 }, isHelp: false },
  treasury_all_reward_window: 1,
  treasury_show_reward_window: { rewards: [{ item: 11011001, count: 1, flash: false }] },
  vip_level_up_window: { nowLevel: 1, newLevel: 2 },
  wing_reward_show_window: { rewards },
  wing_skill_help_window: { groupId: 11150001 },
  worldboss_detail_window: { showFightResult: true },
  zhtw_draw_reward_window: draw,
};

/** Removes the number from a key of `findButtons`. */
const getPath = (key: string) => key.split("#")[0];

it("each button has an effect", { timeout: 600_000 }, async () => {
  // Stop the server's periodic work, which runs in real time and could hide the effect of a tap.
  vi.useFakeTimers({ toFake: ["setInterval"] });
  onTestFinished(() => void vi.useRealTimers());
  const { game } = await continueSavedGame(join(import.meta.dirname, "day45"), { hour: 11 });
  // The server's configuration has this setting, but tests don't load it.
  SystemInfo.decorateOpen = 1;
  const screens = new Screens(game, parameters);
  const faults = new Set<string>();

  function addErrors(place: string) {
    for (const error of game.takeExceptions()) faults.add(`${place}: ${(error as Error).message}`);
  }

  async function open(name: string, route: string[]) {
    const node = await screens.open(name, route);
    addErrors(name);
    return node;
  }

  /** Taps each button of a screen until it has an effect. */
  async function tapAll(name: string) {
    const working = new Set<string>();
    const idle = new Set<string>();
    // Each tap that changes the screen leads to a part of it, which may have other buttons. The hall's pages
    // are screens of their own.
    const routes: string[][] = [[]];
    for (const route of routes) {
      const tapped = new Set<string>();
      let node = await open(name, route);
      if (!node && route.length === 0) faults.add(name);
      // What happens without a tap, such as a countdown.
      let usual: Set<Effect> | undefined;
      while (node) {
        const isLeft = (key: string) => !tapped.has(key) && !working.has(getPath(key));
        const [key, button] = [...findButtons(node)].find(([key]) => isLeft(key)) ?? [];
        if (!key || !button) break;
        tapped.add(key);
        const path = getPath(key);
        usual ??= await screens.watch(name, 1);
        // False if the button is disabled or covered.
        let isReached = false;
        button.on("click", () => {
          isReached = true;
        });
        const all = await screens.watchTap(name, button);
        const effects = [...all].filter((effect) => !usual?.has(effect));
        const hasEffect = /close[^.]*$/.test(path) ? effects.includes("closes") : effects.length > 0;
        if (isReached) (hasEffect ? working : idle).add(path);
        await screens.uncover(name);
        addErrors(`${name}${path}`);
        const hasChanged = effects.some((effect) => typeof effect !== "string");
        const isOpen = screens.getNode(name) === node;
        if (working.has(path) && hasChanged && isOpen && name !== "hall") routes.push([...route, key]);
        if (isOpen && !hasChanged) continue;
        node = await open(name, route);
        usual = undefined;
      }
    }
    for (const path of idle) if (!working.has(path)) faults.add(`${name}${path}`);
  }

  for (const name of screens.names) await tapAll(name);
  const unexpectedFaults = [...faults].filter((fault) => !exceptions[fault]);
  expect(unexpectedFaults, "buttons without an effect, and windows that don't open").toEqual([]);
});
