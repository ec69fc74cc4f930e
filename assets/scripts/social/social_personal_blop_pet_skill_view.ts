import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Relax, type RelaxQueue } from "#scripts/client_core/modules/relax";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import type { DisplayCardInfo } from "#scripts/entity/player_card_records";
import type { GameGloop, GameGoods } from "#scripts/entity/roster_records";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { socialScene } from "#scripts/game_data/gamedata_social";
import { FIGHTER_COUNT } from "#scripts/game_data/rules/lineup_slots";
import { GF } from "#scripts/global/definitions/global_functions";
import { RewardItemFactory } from "#scripts/global/items/reward_item_factory";
import { AppConst } from "#scripts/protocol/app_const";
import { showCardItem } from "./card_items";

interface BlopEntry {
  blopId: number;
  gloop: GameGloop;
  sceneId: socialScene | undefined;
  /** Whether the gloop fights. If not, it supports those that do. */
  mainPos: boolean;
}

type Task = { parent: Node; goods: GameGoods } | { parent: Node; blop: BlopEntry };

const ITEM_SCALE = 0.6;
const BOSS_SCENES: readonly (socialScene | undefined)[] = [socialScene.worldboss, socialScene.pvp];

/** A small icon of a gloop in the line-up of the player on the card. */
@component("social_personal_blop_Item")
export class SocialPersonalBlopItem extends BaseComponent {
  @ncg({ path: "hero_bg.icon", type: "Sprite" }) icon: Sprite;

  initItem({ blopId }: Pick<BlopEntry, "blopId">) {
    GF.setTexture(this.icon, GF.getLocalItemPath(ConfigLoad.GloopHandBookData.getNoumenonId(blopId)));
  }
}

/** The line-up, pets and skill books of a player. */
@component("social_personal_blop_pet_skill_view")
export class SocialPersonalBlopPetSkillView extends BaseComponent {
  static override readonly values = ["pfbBlopItem"];

  declare pfbBlopItem: Prefab;
  @ncg("gloop.Layout") gloops: Node;
  @ncg("pet.Layout") pets: Node;
  @ncg("skill.Layout") skills: Node;
  private data: DisplayCardInfo | undefined = undefined;
  private scene: socialScene | undefined = undefined;
  private isBuilt = false;
  private queue: RelaxQueue<Task> | undefined = undefined;

  override onDestroy() {
    super.onDestroy();
    this.queue?.destroy();
  }

  initData(card: DisplayCardInfo, scene?: socialScene) {
    this.clear();
    this.data = card;
    this.scene = scene;
    this.updateView(this.node.active);
  }

  /** Draws the content when it becomes visible for the first time. */
  updateView(isVisible: boolean) {
    const { data } = this;
    if (!isVisible || !data || this.isBuilt) return;
    this.isBuilt = true;
    this.queue ??= Relax.getRelax<Task>("doSocialComp", (task) => this.draw(task));
    for (const goods of data.PartnerInfo.values()) this.queue.addTask({ parent: this.pets, goods });
    for (const goods of data.SkillInfo.values()) this.queue.addTask({ parent: this.skills, goods });
    for (const blop of this.getLineup(data)) this.queue.addTask({ parent: this.gloops, blop });
  }

  clear() {
    this.data = undefined;
    this.isBuilt = false;
    this.queue?.clearTaskList();
    for (const layout of [this.pets, this.skills]) RewardItemFactory.putFromParent(layout);
    this.gloops.destroyAllChildren();
  }

  private getLineup({ LineupInfo, GloopInfo }: DisplayCardInfo): BlopEntry[] {
    const type = BOSS_SCENES.includes(this.scene) ? AppConst.WorldBossType : AppConst.MainFieldType;
    const ids = [...(LineupInfo.get(type)?.GloopIds.values() ?? [])].map(Number);
    return ids.flatMap((blopId, index) => {
      const gloop = GloopInfo.get(blopId);
      return gloop ? { blopId, gloop, sceneId: this.scene, mainPos: index < FIGHTER_COUNT } : [];
    });
  }

  private draw(task: Task) {
    if (!this.isAlive) return false;
    if ("goods" in task) return showCardItem(task.parent, task.goods, ITEM_SCALE);
    const node = GF.instantiate(this.pfbBlopItem);
    task.parent.addChild(node);
    return GF.addScriptComponent(node, SocialPersonalBlopItem).initItem(task.blop);
  }
}
