/*
 * Builds the full-screen window that holds the summon and shop views in one place, with tabs for
 * them at the bottom. The shop view starts inactive, so the summon view is the one seen first, and
 * the ribbon starts with the same text as the first tab.
 */
import { DESIGN_SIZE, node } from "#kit/build";
import { roundButton } from "#kit/buttons";
import { blocker, ribbon } from "#kit/panels";
import { choices } from "#kit/toggles";
import { fillScreen, wallpaper } from "#kit/windows";
import recorder from "#prefab/settings/byte_record_node";
import artifactShopView from "./artifact_shop_view";
import artifactSummonView from "./artifact_summon_view";

/**
 * The recorder node is spread into a new object so that x and y replace its own position without
 * changing what recorder() returned. The blocker comes last to cover everything before it, and
 * starts inactive so that it doesn't do so at first.
 */
export default () =>
  node("artifact_forge_window", { ...DESIGN_SIZE, components: [fillScreen()] }, [
    node("windowNode", { ...DESIGN_SIZE, components: [fillScreen()] }, [
      wallpaper("background", "images/background/shop"),
      node("content", { ...DESIGN_SIZE, components: [fillScreen()] }, [
        artifactSummonView(),
        artifactShopView(),
      ]),
      node("bottom", { bottom: 16, pinned: true, width: 720, height: 78 }, [
        choices("tabs", ["i18n_482", "i18n_483"], { width: 664, height: 78 }),
      ]),
      node("top", { top: 0, pinned: true, width: 720, height: 120 }, [
        ribbon("ribbon", "i18n_482", { width: 460, y: 4, color: "red", size: 36 }),
      ]),
      roundButton("btn_close", "back", { x: -304, top: 26, pinned: true }),
      { ...recorder(), x: 300, y: 440 },
      blocker("block", { ...DESIGN_SIZE, active: false }),
    ]),
  ]);
