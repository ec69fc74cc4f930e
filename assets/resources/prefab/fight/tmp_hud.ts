import { component } from "#engine/component";
import { node, part, sprite } from "#kit/build";
import { BaseComponent } from "#scripts/client_core/base_component";
import { FightSkillItem } from "#scripts/fight/fight_skill_item";
import "#scripts/fight/fight_skill_view";
import { FightTitleView } from "#scripts/fight/fight_title_view";
import "#scripts/fight/fight_main_line_title_control";
import { FightBossView } from "#scripts/fight/fight_boss_view";
import { PvpBar } from "#scripts/fight/pvp_bar";
import "#scripts/fight/fight_dmg_handler_bar_comp";
import pvp from "./pvp_bar";
import shield from "./dmg_handler_bar";
import boss from "./fight_boss_view";
import skills from "./fight_skill_view";
import title from "./fight_title_view";

@component("TmpHud")
class TmpHud extends BaseComponent {
  override start() {
    const items = this.node.getComponentsInChildren(FightSkillItem);
    items.forEach((item, i) => {
      if (i < 4) item.init(i + 1, 914001 + i);
    });
    items[1].cooldown(9000, 0);
    items[2].cooldown(3000, 9000);
    const titles = this.node.getComponentsInChildren(FightTitleView);
    const [a, b, c] = titles;
    for (const t of titles) t.sign.active = true;
    a.title.text = "i18n_29500001";
    a.white.text = "3-7";
    a.loop.node.active = true;
    b.white.text = "Boss Rush 12";
    b.secondTimer.active = true;
    b.layout.active = b.dungeon.active = b.coin.active = true;
    b.coinCount.text = "1.2A";
    (b.dungeon.getChildByName("pro")?.getComponent("Label") as any).text = "3/10";
    c.white.text = "i18n_626";
    c.secondTimer.active = true;
    c.guild.active = true;
    (c.guild.getChildByName("name")?.getComponent("Label") as any).text = "i18n_22500072";
    const bosses = this.node.getComponentsInChildren(FightBossView);
    bosses.forEach((b, i) => {
      b.init();
      [b.panel, b.warning, b.btnCall.node][i].active = true;
    });
    bosses[0].bar.progress = 0.5;
    const [p] = this.node.getComponentsInChildren(PvpBar);
    p.init(1, [1, 88, 3]);
    p.quality.frame = "images/item/quality_SS";
    p.icon.frame = "images/item/item_19010001";
    p.cooldown(9000, 0);
    p.changeMax(20000);
    p.changeEffect({ value: 12345 });
  }
}
export default () =>
  node("tmp_hud", { width: 720, height: 1280, components: [part("TmpHud")] }, [
    sprite("sky", "images/kit/white", { width: 720, height: 1280, color: "#9be0f2" }),
    ...[480, 330, 150].map((y, i) => ({ ...title(), name: `t${i}`, y })),
    { ...skills(), y: -248 },
    { ...pvp(), x: -170, y: -500 },
    { ...shield(), x: 100, y: -500 },
    ...[-30, -120, -380].map((y, i) => ({ ...boss(), name: `b${i}`, y })),
  ]);
