import type { Node } from "#engine/node";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { showBadge } from "#scripts/commons/badges/badges";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { ClubButton } from "#scripts/commons/windows/club_button";
import { CrossoverPart } from "#scripts/game_data/rules/crossover_rules";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { Linkage86Manager } from "./gamedata_linkage86";
import type { HubTab } from "./hub_tabs";

/** Parts of the crossover event whose pages need the space of the club button for something else. */
const PARTS_WITHOUT_CLUB_BUTTON: (CrossoverPart | undefined)[] = [CrossoverPart.Cards, CrossoverPart.Tasks];

interface Nodes {
  button: Node;
  name: Node;
  redpoint: Node;
}

/**
 * Button in the event's window that leads to other players: to the platform's own club, or to the game's
 * community page.
 */
export class HubClubButton {
  private readonly nativeButton: ClubButton;

  constructor(private readonly nodes: Nodes) {
    this.nativeButton = new ClubButton(nodes.button);
    if (Linkage86Manager.isEasterOpen()) this.showReminder();
    else showBadge(nodes.redpoint, RedDotKey.Linkage86GameClub);
  }

  showFor({ part }: HubTab) {
    const { clubUrl } = Linkage86Manager;
    const isOffered = SystemInfo.linkageHW86 ? clubUrl !== "" : Linkage86Manager.bWxPlatform();
    const isShown =
      isOffered && !PARTS_WITHOUT_CLUB_BUTTON.includes(part) && !Linkage86Manager.isLinkageCommunityOpen();
    this.nodes.button.active = isShown;
    this.nodes.name.active = isShown;
    this.showNative();
  }

  /**
   * Shows or hides the platform's own button. It lies above the canvas, so it isn't hidden together with the
   * game's nodes.
   */
  showNative(isVisible = true) {
    if (SystemInfo.linkageHW86) return;
    if (isVisible && this.nodes.button.activeInHierarchy) this.nativeButton.show();
    else this.nativeButton.hide();
  }

  hideNative() {
    this.nativeButton.hide();
  }

  /**
   * Opens the community page. On platforms with a button of their own, that button receives the tap instead.
   */
  click() {
    if (!SystemInfo.linkageHW86) return;
    core.Device.openUrl({ url: Linkage86Manager.clubUrl });
    if (!Linkage86Manager.isEasterOpen()) return;
    Linkage86Manager.setEasterTouch();
    Notifier.trigger(GameEventType.LINKAGE86_RED);
    this.showReminder();
  }

  destroy() {
    this.nativeButton.destroy();
  }

  private showReminder() {
    this.nodes.redpoint.active = Linkage86Manager.isEasterRed();
  }
}
