import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { instantiate, Prefab } from "#engine/prefab";
import { ProgressBar } from "#engine/widgets/progress_bar";
import { Sprite } from "#engine/widgets/sprite";
import { node as data, part, sliced } from "#kit/build";
import { BaseComponent } from "#scripts/client_core/base_component";
import { AppConst } from "#scripts/protocol/app_const";
import { roleNodes } from "./fight_damage_layer";
import { toFightLayer } from "./fight_layer";
import { type FightModel, ViewEvent } from "./fight_model";
import type { FightRoleModel } from "./fight_role_model";
import { NodePool } from "./node_pool";
import { RoleEvent } from "./role_events";

const WIDTH = 72;

/** A thin bar under the feet, with the shield as a second line above it. */
const bar = new Prefab(
  data("default_hpbar", { width: WIDTH, height: 15 }, [
    sliced(
      "hp",
      "images/kit/hp_back",
      {
        width: WIDTH,
        height: 15,
        components: [
          part("ProgressBar", {
            bar: { $ref: "fill", component: "Sprite" },
            totalLength: WIDTH - 7,
            progress: 1,
          }),
        ],
      },
      [
        sliced("fill", "images/kit/hp_green", {
          x: -(WIDTH - 7) / 2,
          y: 0,
          anchorX: 0,
          width: WIDTH - 7,
          height: 8,
        }),
      ],
    ),
    sliced(
      "shield",
      "images/kit/hp_back",
      {
        y: 12,
        width: WIDTH,
        height: 12,
        active: false,
        components: [
          part("ProgressBar", {
            bar: { $ref: "fill", component: "Sprite" },
            totalLength: WIDTH - 7,
            progress: 1,
          }),
        ],
      },
      [
        sliced("fill", "images/kit/hp_blue", {
          x: -(WIDTH - 7) / 2,
          anchorX: 0,
          width: WIDTH - 7,
          height: 6,
        }),
      ],
    ),
  ]),
);

/** Health and shields of all roles. */
@component("fight_ui_layer")
export class FightUiLayer extends BaseComponent {
  private pool!: NodePool;
  private readonly bars = new Map<FightRoleModel, Node>();
  private model!: FightModel;

  setModel(model: FightModel) {
    this.model = model;
    this.pool = new NodePool(this.node, () => toFightLayer(instantiate(bar)));
    model.notifier.listen(ViewEvent.RoleIn, this.onRoleIn, this);
    model.notifier.listen(ViewEvent.RoleOut, this.onRoleOut, this);
    model.notifier.listen(ViewEvent.Clear, this.clear, this);
    model.notifier.listen(ViewEvent.ShowShield, this.showShield, this);
  }

  override lateUpdate() {
    for (const [role, own] of this.bars) {
      const place = roleNodes.get(role);
      if (place) own.setPosition(place.x + (role.skinConfig?.hpbarPosX ?? 0), place.y - 16);
    }
  }

  private onRoleIn(role: FightRoleModel) {
    // A boss has its own bar at the top of the strip.
    if (role.hideHp || role.getMonsterType() === AppConst.MonsterType.Boss) return;
    const own = this.pool.get();
    const fill = own.find("hp/fill")?.getComponent(Sprite);
    if (fill) fill.frame = role.isEnmy() ? "images/kit/hp_red" : "images/kit/hp_green";
    this.bars.set(role, own);
    this.show(role, "hp", role.hp, role.maxHp);
    this.setShield(role, false);
    role.notifier.listen(RoleEvent.RoleHp, () => this.show(role, "hp", ...role.getHpProgress()), this);
    role.notifier.listen(
      RoleEvent.RoleDmgHandler,
      ({ dmg = 0, maxDmg = 0 }) => this.show(role, "shield", dmg, maxDmg),
      this,
    );
  }

  private show(role: FightRoleModel, name: "hp" | "shield", value: number, most: number) {
    const progress = this.bars.get(role)?.getChildByName(name)?.getComponent(ProgressBar);
    if (progress) progress.progress = most > 0 ? value / most : 0;
  }

  private showShield(id: string | number, show: boolean) {
    const role = this.model.roles.get(id);
    if (role) this.setShield(role, show);
  }

  private setShield(role: FightRoleModel, show: boolean) {
    const shield = this.bars.get(role)?.getChildByName("shield");
    if (shield) shield.active = show;
  }

  private onRoleOut(role: FightRoleModel) {
    role.notifier.ignoreScope(this);
    const own = this.bars.get(role);
    this.bars.delete(role);
    if (own) this.pool.put(own);
  }

  private clear() {
    for (const role of [...this.bars.keys()]) this.onRoleOut(role);
  }
}
