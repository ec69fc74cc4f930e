import { stars } from "#kit/bars";
import { label, node, part, sliced, sprite } from "#kit/build";
import { inLine, pressable } from "#kit/buttons";
import { badge } from "#kit/panels";
import { outlined } from "#kit/text";

const KIT = "images/kit/";
export const ROSTER_ITEM = { width: 220, height: 190 };

const word = (name: string, text: string) =>
  node(name, { width: 96, height: 26 }, [label("text:lab", text, "quiet", { width: 96 })]);

/** A gloop on its card: quality and race above, the figure, then its stars, its name and how it stands. */
export default () =>
  node("personal_role_item", { ...ROSTER_ITEM, components: [pressable(0.97)] }, [
    sliced("card:spr", `${KIT}card`, ROSTER_ITEM),
    sprite("glow", `${KIT}rays`, { y: 22, width: 120, height: 120, opacity: 90 }),
    node("wing:ske", { y: -20, scale: 0.62, components: [part("Skeleton")] }),
    node("role:ske", { y: -20, scale: 0.62, components: [part("Skeleton")] }),
    sprite("quality:spr", "", { left: 10, top: 10 }),
    sprite("race:spr", "", { left: 12, top: 52, width: 40, height: 40 }),
    node("artifact", { right: 12, top: 52, width: 48, height: 48 }),
    stars("star", 3, { y: -34, size: 26 }),
    label("name:lab", "", "strong", { y: -56, width: 196 }),
    node("state", { y: -78, width: 200, height: 26, components: [inLine(6)] }, [
      label("level:lab", "", "quiet"),
      word("none", "i18n_73"),
      word("activate", "i18n_74"),
      sprite("break", `${KIT}up`),
      label("fragment:lab", "", "gain"),
    ]),
    sliced("battle", `${KIT}fill_green`, { right: 10, top: 10, width: 104, height: 30 }, [
      label("text:lab", "i18n_72", outlined(19), { width: 92, height: 26 }),
    ]),
    sliced("select", `${KIT}chosen`, { width: 228, height: 198, active: false }),
    badge("redpoint", { right: -8, top: -8, width: 36, height: 36, active: false }),
  ]);
